import { clamp, smooth } from '../../art/kit/color.ts';
import { seeded } from '../../art/kit/random.ts';
import { shrunk } from '../../art/kit/scaled.ts';
import type { Face } from '../base/faces.ts';
import { flowOf } from '../base/flow.ts';
import { type Mask, resize } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { People } from './frame.ts';

/** Smaller heads have no single hairs that anybody sees. */
const smallest = 50;

/** A hair: where it begins, which way it goes, and how it bends. */
interface Strand {
  x: number;
  y: number;
  angle: number;
  bend: number;
  /** In pixels. */
  length: number;
  /** How much of a pixel it covers where it begins. */
  cover: number;
  from: number;
}

/** Lays a strand over what is drawn of them, thinner and thinner towards its end. */
function draw({ x, y, angle, bend, length, cover, from }: Strand, width: number, drawn: Mask, roots: Int32Array) {
  const height = drawn.length / width;
  const step = 0.7;
  for (let gone = 0; gone < length; gone += step) {
    x += Math.cos(angle) * step;
    y += Math.sin(angle) * step;
    angle += bend * step;
    const [left, top] = [Math.floor(x), Math.floor(y)];
    if (left < 0 || top < 0 || left >= width - 1 || top >= height - 1) return;
    const strong = cover * (1 - gone / length) ** 0.7;
    for (let at = 0; at < 4; at++) {
      const [u, v] = [left + (at & 1), top + (at >> 1)];
      const value = strong * Math.min(1, 1.5 * (1 - Math.abs(u - x)) * (1 - Math.abs(v - y)));
      const to = v * width + u;
      if (value <= (drawn[to] as number)) continue;
      drawn[to] = value;
      roots[to] = from;
    }
  }
}

/** How tall the nearest head is. */
function tallAt(heads: readonly Face[], x: number, y: number): number {
  let [tall, least] = [0, Infinity];
  for (const { left, right, top, bottom } of heads) {
    const far = Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2);
    if (far < least) [tall, least] = [bottom - top, far];
  }
  return tall;
}

/**
 * Cut out hair with the fine hairs that no outline holds, in its own colours and along its own locks: short ones that end the outline
 * softly, and some that stand off. Thick hair has longer ones; cropped hair, hats and bald heads have none.
 */
export async function withStrands(people: People): Promise<People> {
  const { photo, mask, faces, marks } = people;
  const hair = marks?.locks;
  const heads = faces.filter(({ top, bottom }) => bottom - top > smallest);
  if (!hair || !heads.length) return people;
  const tallest = Math.max(...heads.map(({ top, bottom }) => bottom - top));
  const { width, height } = photo;
  // Where and which way hair grows is seen in a copy with heads of so many pixels.
  const by = Math.max(1, Math.round(tallest / 90));
  const [w, h] = [Math.ceil(width / by), Math.ceil(height / by)];
  const flow = flowOf(await resize(photo, w, h), Math.max(1, tallest / by / 40));
  const hairs = shrunk(hair, width, height, by);
  const known = marks?.fine && shrunk(marks.fine, width, height, by);
  const near = soften(shrunk(mask, width, height, by), w, h, Math.max(1, tallest / by / 60));
  const deep = soften(hairs, w, h, tallest / by / 7);
  const heights = heads.reduce((sum, { top, bottom }) => sum + ((bottom - top) / by) ** 2, 0);
  // Short hair has none that stand off.
  const long = smooth(0.55, 1.3, hairs.reduce((sum, value) => sum + value, 0) / heights);
  const next = seeded(width * 7 + heads.length);
  const [drawn, roots] = [new Float32Array(mask.length), new Int32Array(mask.length)];
  for (let cell = 2 * w; cell < near.length - 2 * w; cell++) {
    const cover = near[cell] as number;
    const thick = smooth(0.12, 0.5, deep[cell] as number);
    if (cover < 0.35 || cover > 0.75 || !thick || (hairs[cell] as number) < 0.25) continue;
    if (known && (known[cell] as number) > 0.5) continue;
    const across = (near[cell + 1] as number) - (near[cell - 1] as number);
    const down = (near[cell + w] as number) - (near[cell - w] as number);
    const steep = Math.hypot(across, down);
    if (steep < 0.02) continue;
    const [outX, outY] = [-across / steep, -down / steep];
    const [left, above] = [(cell % w) * by, Math.floor(cell / w) * by];
    const tall = tallAt(heads, left, above);
    // A flat outline takes up more cells.
    const count = (steep * 180) / Math.max(90, tall / by) + next();
    for (let one = 1; one < count; one++) {
      const [x, y] = [left + next() * by, above + next() * by];
      const inside = tall * (0.02 + 0.05 * next());
      const [rootX, rootY] = [Math.round(x - outX * inside), Math.round(y - outY * inside)];
      if (rootX < 0 || rootY < 0 || rootX >= width || rootY >= height) continue;
      const from = rootY * width + rootX;
      if ((mask[from] as number) < 0.95 || (hair[from] as number) < 0.5) continue;
      const seen = Math.floor(rootY / by) * w + Math.floor(rootX / by);
      const isLoose = next() < 0.08 * long;
      let [u, v] = [flow.x[seen] as number, flow.y[seen] as number];
      // Hair hangs down, or else it stands off.
      if (u * outX + v * outY + 0.5 * v < 0) [u, v] = [-u, -v];
      // Straight off a head they would be bristles.
      const steepness = Math.max(0, u * outX + v * outY) * (isLoose ? 0.9 : 0.6);
      [u, v] = [u - outX * steepness, v - outY * steepness];
      const off = isLoose ? 0.1 + 0.25 * next() : 0.15 + 0.35 * next();
      // It comes back to the others.
      const back = u * outY - v * outX > 0 ? -1 : 1;
      const angle = Math.atan2(v + outY * off, u + outX * off);
      const length = tall * thick * (isLoose ? 0.1 + 0.16 * next() : 0.04 + 0.08 * next());
      draw(
        {
          x: x - outX * tall * 0.015,
          y: y - outY * tall * 0.015,
          angle,
          bend: (back * (isLoose ? 1 + 4 * next() : 6 * next() - 1)) / tall,
          length,
          cover: (isLoose ? 0.55 : 0.7) * smooth(smallest, 160, tall) * (0.5 + 0.5 * next()),
          from,
        },
        width,
        drawn,
        roots,
      );
    }
  }
  const data = photo.data.slice();
  const all = mask.slice();
  for (let at = 0; at < mask.length; at++) {
    const more = drawn[at] as number;
    const own = mask[at] as number;
    if (more === 0 || own > 0.99) continue;
    const whole = own + (1 - own) * more;
    const share = clamp(((1 - own) * more) / whole);
    const from = (roots[at] as number) * 3;
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (data[at * 3 + part] as number) * (1 - share) + (photo.data[from + part] as number) * share;
    all[at] = whole;
  }
  return { ...people, photo: { ...photo, data }, mask: all };
}
