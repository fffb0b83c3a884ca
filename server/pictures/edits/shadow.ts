import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { grow, lightness, pieces } from '../base/planes.ts';

/** The size in which shadows are looked for. */
const longest = 320;
/** Between these shares of the light beside it, ground lies in the shade of something; below, it is something else. */
const [deepest, faintest] = [0.3, 0.8];

const middle = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1] ?? 0;

/**
 * The shadow that something throws on the ground, from its feet on: darker than the ground at the same height, in the same
 * colour, and not much larger than the thing itself. Nothing where that isn't clear. `taken`: other people and things. Where a
 * shadow was `painted` over, a faint one counts too.
 */
export async function shadowOf(photo: Photo, thing: Mask, taken: Mask, painted?: Mask): Promise<Mask> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { data, width: w, height: h } = small;
  const [own, others] = [await resizeMask(thing, photo, w, h), await resizeMask(taken, photo, w, h)];
  const wanted = painted && (await resizeMask(painted, photo, w, h));
  const inside = [...own.keys()].filter((at) => (own[at] as number) > 0.5);
  if (!inside.length) return new Float32Array(thing.length);
  const [top, bottom] = [Math.floor((inside[0] as number) / w), Math.floor((inside.at(-1) as number) / w)];
  const x = inside.reduce((sum, at) => sum + (at % w), 0) / inside.length;
  const feet = bottom - (bottom - top) * 0.2;
  const isShaded = new Uint8Array(w * h);
  for (let y = Math.floor(feet); y < Math.min(h, bottom + (bottom - top) * 0.4); y++) {
    const row = Array.from({ length: w }, (_, x) => y * w + x).filter(
      (at) =>
        Math.abs((at % w) - x) < (bottom - top) * 1.5 && (own[at] as number) < 0.05 && (others[at] as number) < 0.3,
    );
    const lit = [0, 1, 2].map((part) => middle(row.map((at) => data[at * 3 + part] as number)));
    const light = lightness(lit, 0);
    const even = row.filter((at) => Math.abs(lightness(data, at * 3) - light) < light * 0.12);
    if (even.length < row.length * 0.5) continue;
    for (const at of row) {
      const share = lightness(data, at * 3) / Math.max(1, light);
      // Shade is a little bluer than the ground around it, but never of another colour.
      const isAlike = [0, 1, 2].every(
        (part) => Math.abs((data[at * 3 + part] as number) - (lit[part] as number) * share) < 6 + light * share * 0.12,
      );
      if (share > deepest && share < ((wanted?.[at] ?? 0) > 0.5 ? 0.93 : faintest) && isAlike) isShaded[at] = 1;
    }
  }
  const near = grow(own, w, h, 2);
  const thrown = pieces(isShaded, w).filter(
    (piece) =>
      piece.length < inside.length * 0.35 &&
      piece.some((at) => (near[at] as number) > 0.5) &&
      piece.every((at) => at % w && (at + 1) % w && at + w < w * h),
  );
  const shadow = new Float32Array(w * h);
  for (const at of thrown.flat()) shadow[at] = 1;
  return resizeMask(grow(shadow, w, h, 2), small, photo.width, photo.height);
}
