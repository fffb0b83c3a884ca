import { clamp } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';

/** How much each of four neighbours counts for a place between the middle two (Catmull-Rom). */
function weigh(t: number, into: Float64Array): void {
  into[0] = (((2 - t) * t - 1) * t) / 2;
  into[1] = ((3 * t - 5) * t * t + 2) / 2;
  into[2] = (((4 - 3 * t) * t + 1) * t) / 2;
  into[3] = ((t - 1) * t * t) / 2;
}
const [across, down] = [new Float64Array(4), new Float64Array(4)];

/** Sharp reading between the pixels; on a pixel it gives that pixel's own colour, to the byte. */
export function colourAt({ data, width, height }: Photo, x: number, y: number, out: number[]): number[] {
  const [left, top] = [Math.floor(x), Math.floor(y)];
  weigh(x - left, across);
  weigh(y - top, down);
  let [r, g, b] = [0, 0, 0];
  for (let v = 0; v < 4; v++) {
    const row = clamp(top + v - 1, 0, height - 1) * width;
    for (let u = 0; u < 4; u++) {
      const share = (across[u] as number) * (down[v] as number);
      const at = (row + clamp(left + u - 1, 0, width - 1)) * 3;
      r += (data[at] as number) * share;
      g += (data[at + 1] as number) * share;
      b += (data[at + 2] as number) * share;
    }
  }
  out[0] = r;
  out[1] = g;
  out[2] = b;
  return out;
}

/** The same for a mask, between the four pixels around a place. */
export function shareAt(mask: Mask, width: number, x: number, y: number): number {
  const at = Math.floor(y) * width + Math.floor(x);
  const [u, v] = [x - Math.floor(x), y - Math.floor(y)];
  const upper = (mask[at] ?? 0) * (1 - u) + (mask[at + 1] ?? 0) * u;
  const lower = (mask[at + width] ?? 0) * (1 - u) + (mask[at + width + 1] ?? 0) * u;
  return upper * (1 - v) + lower * v;
}
