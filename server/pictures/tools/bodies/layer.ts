import { clamp, smooth } from '../../../art/kit/color.ts';
import { fillHole } from '../../base/fill.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { grow, soften } from '../../base/planes.ts';
import { colourAt, shareAt } from '../bend.ts';

/** For a place in the result: where its colour comes from. */
export type Way = (x: number, y: number) => readonly [x: number, y: number];

/**
 * Gives people another form as a layer over the photo, so nothing behind them bends. Only what comes out from behind them is
 * filled, with what lies around it.
 */
export async function reformed(photo: Photo, people: Mask, way: Way): Promise<Photo> {
  const { width: w, height: h } = photo;
  const near = Math.max(w, h) / 320;
  // Single hairs and the soft edge of cloth go along, with a little of what is between them.
  const own = soften(grow(people, w, h, Math.ceil(near)), w, h, near / 2);
  const [cover, moved, hole] = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  const from = new Float32Array(w * h * 2);
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const at = y * w + x;
      const [u, v] = way(x, y).map((value, part) => clamp(value, 0, (part ? h : w) - 1)) as [number, number];
      from[at * 2] = u;
      from[at * 2 + 1] = v;
      moved[at] = smooth(0.2, 1.2, Math.hypot(u - x, v - y));
      if (!moved[at]) continue;
      cover[at] = shareAt(own, w, u, v);
      hole[at] = Number((own[at] as number) - (cover[at] as number) > 0.02);
    }
  const ground = await groundOf(photo, people, hole);
  const data = photo.data.slice();
  const colour = [0, 0, 0];
  for (let at = 0; at < w * h; at++) {
    const share = moved[at] as number;
    if (!share || !(hole[at] || cover[at])) continue;
    colourAt(photo, from[at * 2] as number, from[at * 2 + 1] as number, colour);
    const over = cover[at] as number;
    for (let part = 0; part < 3; part++) {
      const made = (ground.data[at * 3 + part] as number) * (1 - over) + (colour[part] as number) * over;
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - share) + made * share;
    }
  }
  return { ...photo, data };
}

/** The photo with a hole filled by what isn't theirs. */
function groundOf(photo: Photo, people: Mask, hole: Mask): Promise<Photo> | Photo {
  if (!hole.some(Boolean)) return photo;
  return fillHole(
    photo,
    hole,
    Uint8Array.from(people, (value, at) => Number(!hole[at] && value > 0.02)),
  );
}
