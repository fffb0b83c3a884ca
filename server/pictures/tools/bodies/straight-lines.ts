import { smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { grow, lightness, soften, stretched } from '../../base/planes.ts';

/** Lines are looked for in a copy so many times smaller. */
const by = 4;

/** The mean along a line of pixels, `reach` to both sides. */
function along(plane: Float32Array, start: number, step: number, count: number, reach: number, out: Float32Array) {
  let sum = 0;
  for (let n = 0; n < Math.min(reach, count); n++) sum += plane[start + n * step] as number;
  for (let n = 0; n < count; n++) {
    if (n + reach < count) sum += plane[start + (n + reach) * step] as number;
    if (n > reach) sum -= plane[start + (n - reach - 1) * step] as number;
    out[start + n * step] = sum / (2 * reach + 1);
  }
}

/** Where walls, door frames and blinds behind somebody have straight lines: everybody would see them bend. */
export function straightLines(
  { data, width, height }: Photo,
  people: Mask,
  long: number,
  around: number,
): { upright: Mask; level: Mask } {
  const [w, h] = [Math.ceil(width / by), Math.ceil(height / by)];
  const [light, ground] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      light[y * w + x] = lightness(data, (y * by * width + x * by) * 3);
      ground[y * w + x] = people[y * by * width + x * by] as number;
    }
  const person = grow(ground, w, h, 2);
  const soft = soften(light, w, h, 1);
  const half = Math.max(3, Math.round(long / by / 2));
  const near = Math.max(1, around / by);
  const linesAlong = (step: number, next: number, count: number, others: number): Mask => {
    const steps = soft.map((_, at) => {
      const change = (soft[at + others] ?? 0) - (soft[at - others] ?? 0);
      const place = others === 1 ? at % w : Math.floor(at / w);
      return place === 0 || place === next - 1 ? 0 : change * (1 - (person[at] as number));
    });
    const lines = new Float32Array(w * h);
    for (let line = 0; line < next; line++) along(steps, line * others, step, count, half, lines);
    for (let at = 0; at < lines.length; at++) lines[at] = smooth(5, 12, Math.abs(lines[at] as number));
    return stretched(soften(grow(lines, w, h, near), w, h, near), width, height, by);
  };
  return { upright: linesAlong(w, w, h, 1), level: linesAlong(1, h, w, w) };
}
