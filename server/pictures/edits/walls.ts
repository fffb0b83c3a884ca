import { clamp, smooth } from '../../art/kit/color.ts';
import { colorOf } from '../../words/colors.ts';
import type { Color } from '../../words/table.ts';
import { closely, ownColours } from '../base/clean-cut.ts';
import { layOver } from '../base/people.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { flood, followEdges, grow } from '../base/planes.ts';
import { type Seen, seen, shown, typical } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { Refusal } from '../refusal.ts';
import { ofHex } from '../tools/colours.ts';

/** The size at which a wall is looked for. */
const viewed = 320;
/** How much of a photo it has to fill. */
const least = 0.12;
/** How much two neighbours on a wall may differ, and how far its colour may stray from its usual one. */
const [calm, astray] = [0.05, 0.055];

/** How much of a wall may lie at its edge: what is more ragged is furniture, or a window. Grey is easily taken for a wall. */
const mostRagged = 0.02;

const usualOf = (colours: readonly Seen[]): Seen => typical(colours, 1)[0] as Seen;

/** The wall behind people: what has one colour from the upper part of the photo on, however light falls on it. */
async function wallOf({ photo, mask }: People): Promise<Mask | undefined> {
  const scale = Math.min(1, viewed / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { width: w, height: h } = small;
  const taken = await resizeMask(mask, photo, w, h);
  const colours = Array.from({ length: w * h }, (_, at) => seen(small.data, at * 3));
  const isOpen = (at: number) => (taken[at] as number) < 0.3;
  const hue = (a: Seen, b: Seen) => Math.hypot(a[1] - b[1], a[2] - b[2]);
  const above = colours.filter((_, at) => isOpen(at) && at < w * h * 0.6);
  if (above.length < w * h * 0.05) return undefined;
  let best: number[] = [];
  for (const usual of typical(above, 5)) {
    const found = new Uint8Array(w * h);
    const places = [...colours.keys()].filter(
      (at) =>
        isOpen(at) &&
        at < w * h * 0.6 &&
        hue(colours[at] as Seen, usual) < astray / 2 &&
        Math.abs((colours[at] as Seen)[0] - usual[0]) < 0.06,
    );
    for (const at of places) found[at] = 1;
    flood(places, found, w, (at, beside) => {
      const [own, other] = [colours[at] as Seen, colours[beside] as Seen];
      return isOpen(beside) && hue(other, usual) <= astray && Math.abs(own[0] - other[0]) <= calm;
    });
    if (places.length > best.length) best = places;
  }
  if (best.length < w * h * least) return undefined;
  const [darkest, lightest] = [0.02, 0.98].map((share) => {
    const lights = best.map((at) => (colours[at] as Seen)[0]).sort((a, b) => a - b);
    return lights[Math.floor(share * (lights.length - 1))] as number;
  }) as [number, number];
  const own = usualOf(best.map((at) => colours[at] as Seen));
  // Also what shows of it between an arm and a body.
  const found = Float32Array.from(colours, (colour, at) =>
    Number(isOpen(at) && hue(colour, own) < astray && colour[0] > darkest - calm && colour[0] < lightest + calm),
  );
  const near = grow(taken, w, h, 5);
  let [edge, count] = [0, 0];
  for (let at = w; at < w * (h - 1); at++) {
    if (!found[at]) continue;
    count++;
    if ([at - 1, at + 1, at - w, at + w].some((next) => !found[next] && (near[next] as number) < 0.1)) edge++;
  }
  if (edge > count * (mostRagged + Math.hypot(own[1], own[2]) * 0.3)) return undefined;
  const large = await resizeMask(found, small, photo.width, photo.height);
  return followEdges(photo, large, Math.max(photo.width, photo.height) / 90).map((value) => smooth(0.2, 0.7, value));
}

/** Paints the wall behind people; its light and its stones stay. */
export async function paintedWall(people: People, name: Color): Promise<Photo> {
  const { photo, faces } = people;
  // Each of the two knows gaps that the other doesn't.
  const close = faces.length ? closely(photo, people.mask, faces) : people.mask;
  const mask = people.mask.map((cover, at) => Math.min(cover, close[at] as number));
  const wall = await wallOf({ ...people, mask });
  if (!wall) throw new Refusal('Choose a photo with a plain wall in it.');
  let [sum, count] = [0, 1e-6];
  for (let at = 0; at < wall.length; at += 7) {
    const cover = wall[at] as number;
    sum += seen(photo.data, at * 3)[0] * cover;
    count += cover;
  }
  const usual = sum / count;
  const [light, strongRed, strongYellow] = ofHex(colorOf[name]);
  // Paint on a wall is paler than the same on a thing.
  const [red, yellow] = [strongRed * 0.75, strongYellow * 0.75];
  const data = photo.data.slice();
  for (let at = 0; at < wall.length; at++) {
    const cover = wall[at] as number;
    if (cover < 0.004) continue;
    const own = seen(photo.data, at * 3)[0];
    const painted = shown([clamp(light + (own - usual) * 0.85, 0.03, 0.99), red, yellow]);
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (data[at * 3 + part] as number) * (1 - cover) + (painted[part] as number) * cover;
  }
  const made = { ...photo, data };
  return layOver(made, ownColours(photo, mask), mask);
}
