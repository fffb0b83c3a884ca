import { clamp } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { colourAt } from '../bend.ts';

/** How far off a place's colour comes from. */
export type Shift = (x: number, y: number) => readonly [x: number, y: number];

/**
 * Makes a photo broader or narrower in some places, as a soft sheet gives way: nothing is cut out, so nothing can tear. What
 * lies beside such a place is moved along, ever less, and the sides of the photo stay. `wider` says for each place by how much of
 * itself it grows, `loose` over how many pixels a push is lost there; `shift` adds what else moves.
 */
export function stretched(photo: Photo, wider: Mask, loose: Mask, shift: Shift): Photo {
  const { width, height } = photo;
  const data = photo.data.slice();
  const [fromLeft, colour] = [new Float32Array(width), [0, 0, 0]];
  for (let y = 0; y < height; y++) {
    let sum = 0;
    for (let x = 0; x < width; x++) {
      const by = wider[y * width + x] as number;
      sum -= sum / (loose[y * width + x] as number) + by / (1 + by);
      fromLeft[x] = sum;
    }
    sum = 0;
    for (let x = width - 1; x >= 0; x--) {
      const by = wider[y * width + x] as number;
      sum -= sum / (loose[y * width + x] as number) + by / (1 + by);
      const [addX, addY] = shift(x, y);
      const u = within(((fromLeft[x] as number) - sum) / 2 + addX, x, width - 1 - x);
      const v = within(addY, y, height - 1 - y);
      if (Math.abs(u) + Math.abs(v) < 0.02) continue;
      colourAt(photo, clamp(x + u, 0, width - 1), clamp(y + v, 0, height - 1), colour);
      for (let part = 0; part < 3; part++) data[(y * width + x) * 3 + part] = colour[part] as number;
    }
  }
  return { ...photo, data };
}

/** Nothing lies beyond the sides of a photo: near them, colours can come from farther inside, and hardly from farther out. */
function within(by: number, before: number, after: number): number {
  const room = by < 0 ? Math.min(before * 0.5, after * 0.9) : Math.min(after * 0.5, before * 0.9);
  return room ? room * Math.tanh(by / room) : 0;
}
