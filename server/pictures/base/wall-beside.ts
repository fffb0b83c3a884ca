import { clamp, smooth } from '../../art/kit/color.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';
import type { Face } from './faces.ts';
import { crop, type Mask, type Photo, resize } from './photo.ts';
import { areaOf, mean, partOf, pieces, soften } from './planes.ts';
import { isSeen } from './seen-people.ts';

/** So many steps has each of the three numbers of a colour. */
const steps = 32;

/** A colour's place in a table: its light, and which way it is off grey, whatever light falls on it. */
function placeOf(data: ArrayLike<number>, at: number): number {
  const [r, g, b] = [data[at] as number, data[at + 1] as number, data[at + 2] as number];
  const light = (r + g + b) / 3;
  // Of pale colours small differences tell.
  const [x, y] = [r - g, b - (r + g) / 2];
  const red = (0.5 * steps * (1 + x / (Math.abs(x) + 0.15 * light + 6))) | 0;
  const blue = (0.5 * steps * (1 + y / (Math.abs(y) + 0.15 * light + 6))) | 0;
  return ((((light * steps) / 256) | 0) * steps + red) * steps + blue;
}

/** How often each colour comes, and those next to it: the light on one and the same wall changes. */
function tableOf(places: Uint16Array, weight: Mask): Mask {
  let table = new Float32Array(steps ** 3);
  let all = 1;
  for (let at = 0; at < places.length; at++) {
    const own = weight[at] as number;
    if (!own) continue;
    const place = places[at] as number;
    table[place] = (table[place] as number) + own;
    all += own;
  }
  for (const step of [1, steps, steps ** 2, steps ** 2, steps ** 2]) {
    const next = table.slice();
    for (let at = step; at < table.length - step; at++)
      next[at] = ((table[at - step] as number) + 2 * (table[at] as number) + (table[at + step] as number)) / 4;
    table = next;
  }
  return table.map((value) => value / all);
}

/** Somebody's head in a small copy: the outline, what of it is hair, and what the net of people's parts takes for people. */
interface Head {
  photo: Photo;
  cover: Mask;
  hair: Mask;
  person: Mask;
  /** How tall the largest face is. */
  tall: number;
}

/** Which colours the wall, the hair and all else of people have, and how much hair is surely there. */
function coloursOf({ photo: { data, width, height }, cover, hair, person, tall }: Head) {
  const places = new Uint16Array(cover.length);
  const [outside, locks, body] = [0, 0, 0].map(() => new Float32Array(places.length)) as [Mask, Mask, Mask];
  const around = soften(cover, width, height, tall / 20);
  for (let at = 0; at < places.length; at++) {
    places[at] = placeOf(data, at * 3);
    const within = around[at] as number;
    if (within < 0.01) outside[at] = 1;
    if (within < 0.99) continue;
    const sure = smooth(0.9, 0.95, person[at] as number);
    locks[at] = sure * smooth(0.6, 0.9, hair[at] as number);
    body[at] = sure * smooth(0.1, 0.02, hair[at] as number);
  }
  return { places, wall: tableOf(places, outside), hair: tableOf(places, locks), body: tableOf(places, body), locks };
}

/** How much likelier than people each pixel near hair is the wall: by its colour, and to the net. */
function oddsOf(head: Head, colours: ReturnType<typeof coloursOf>, beside: Mask): { colour: Mask; doubt: Mask } {
  const { photo, cover, hair, person, tall } = head;
  const { data, width, height } = photo;
  const [colour, doubt] = [new Float32Array(cover.length), new Float32Array(cover.length)];
  for (let at = 0; at < cover.length; at++) {
    if ((cover[at] as number) < 0.02 || (beside[at] as number) < 0.05) continue;
    const place = colours.places[at] as number;
    const share = smooth(0.1, 0.6, hair[at] as number);
    const own = (colours.hair[place] as number) * share + (colours.body[place] as number) * (1 - share);
    // A colour that comes nowhere else is rather the wall: hair has fewer.
    const odds = clamp(Math.log(((colours.wall[place] as number) + 1e-5) / (own + 3e-6)), -4, 4);
    const brightest = Math.max(data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number);
    // Nearly black, all is alike.
    colour[at] = odds > 0 ? odds * smooth(30, 80, brightest) : odds;
    const seen = clamp(((person[at] as number) - 0.09) / 0.86, 0.05, 0.95);
    doubt[at] = Math.log((1 - seen) / seen);
  }
  const least = Math.max(1, tall / 70);
  return { colour: mean(colour, width, height, least), doubt: mean(doubt, width, height, least) };
}

/** Where the wall is surely seen. */
function surelyIn(head: Head): { found: Mask; colour: Mask; doubt: Mask } | undefined {
  const { hair, tall } = head;
  const { width: w, height: h } = head.photo;
  const colours = coloursOf(head);
  const beside = soften(hair, w, h, tall / 12);
  const { colour, doubt } = oddsOf(head, colours, beside);
  const found = new Float32Array(hair.length);
  let isAny = false;
  for (let at = 0; at < found.length; at++) {
    const own = colour[at] as number;
    if (own < 0.6) continue;
    found[at] = smooth(0.6, 1.4, own) * smooth(0, 1, own + (doubt[at] as number));
    if (found[at]) isAny = true;
  }
  if (!isAny) return;
  const thick = soften(found, w, h, tall / 25);
  // Thin hair has no colours of its own to go by.
  const known = soften(colours.locks, w, h, tall / 2.5);
  for (let at = 0; at < found.length; at++) {
    const [own, near] = [colour[at] as number, thick[at] as number];
    found[at] =
      smooth(0.6, 1.4, own) *
      smooth(0, 1, own + (doubt[at] as number) + 3 * smooth(0.2, 0.6, near)) *
      smooth(0.1, 0.3, near) *
      smooth(0.05, 0.2, beside[at] as number) *
      smooth(0.02, 0.06, known[at] as number);
  }
  return { found, colour, doubt };
}

/** The wall with what hangs on beside it: that is thin, or an island, and mostly wall as well. */
function allIn(head: Head): Mask | undefined {
  const sure = surelyIn(head);
  if (!sure) return;
  const { cover, tall } = head;
  const { width: w, height: h } = head.photo;
  const { found, colour, doubt } = sure;
  const beyond = soften(found, w, h, tall / 14);
  const rest = cover.map((value, at) => value * (1 - (found[at] as number)));
  const left = soften(rest, w, h, tall / 28);
  const islands = new Uint8Array(cover.length);
  for (let at = 0; at < found.length; at++) {
    const near = smooth(0.03, 0.15, beyond[at] as number);
    if (near) {
      const [own, other] = [colour[at] as number, doubt[at] as number];
      const isThin = smooth(0.8, 0.55, left[at] as number) * smooth(-2.5, -1, other + 0.5 * own);
      // A lamp in the wall has colours of its own.
      const isStrange = smooth(0.2, 1.2, other + Math.min(0, own));
      found[at] = Math.max(found[at] as number, near * Math.max(isThin, isStrange));
    }
    if ((cover[at] as number) * (1 - (found[at] as number)) > 0.1) islands[at] = 1;
  }
  for (const piece of pieces(islands, w))
    if (piece.length < 0.04 * tall ** 2 && piece.some((at) => (beyond[at] as number) > 0.03))
      for (const at of piece) found[at] = 1;
  return found;
}

/**
 * What of an outline is a piece of the wall in or beside somebody's hair. Its colours are common around people, wherever that is, so a
 * wall may have several, and rare in hair; and the net of people's parts (`person`) doubts it. Each alone takes light on hair for the
 * wall.
 */
export async function wallBeside(
  photo: Photo,
  outline: Mask,
  hair: Mask,
  person: Mask,
  faces: readonly Face[],
): Promise<Mask | undefined> {
  // A drawn face is none to the net.
  if (!faces.some((face) => isSeen(person, photo, face))) return;
  const tallest = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const area = areaOf(hair, photo, tallest * 0.7, 0.3);
  if (!area) return;
  const { left, top, width, height } = area;
  const by = clamp(Math.round(tallest / 110), 1, 4);
  const small = (mask: Mask) => shrunk(partOf(mask, photo.width, area), width, height, by);
  const found = allIn({
    photo: await resize(await crop(photo, area), Math.ceil(width / by), Math.ceil(height / by)),
    cover: small(outline),
    hair: small(hair),
    person: small(person),
    tall: tallest / by,
  });
  if (!found) return;
  const near = stretched(found, width, height, by);
  const all = new Float32Array(outline.length);
  for (let y = 0; y < height; y++) all.set(near.subarray(y * width, (y + 1) * width), (y + top) * photo.width + left);
  return all;
}
