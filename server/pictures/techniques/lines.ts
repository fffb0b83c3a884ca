import { smooth } from '../../art/kit/color.ts';
import { along, type Flow } from '../base/flow.ts';
import type { Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';

/** A blur that keeps to its radius, also where that is less than a pixel. */
export function blurred(plane: Float32Array, w: number, h: number, sigma: number): Float32Array {
  // Three means are as good as a wide bell, and take the same time for each width.
  if (sigma > 2.6) return soften(plane, w, h, 1.7 * (sigma - 0.5));
  const reach = Math.ceil(sigma * 2.6);
  const weights = Float32Array.from({ length: reach + 1 }, (_, step) => Math.exp(-(step * step) / (2 * sigma * sigma)));
  const sum = weights.reduce((all, weight, step) => all + (step ? 2 * weight : weight), 0);
  for (let step = 0; step <= reach; step++) weights[step] = (weights[step] as number) / sum;
  const first = weights[0] as number;
  const [across, out] = [new Float32Array(w * h), new Float32Array(w * h)];
  // Each row with room at both ends, where its last pixels go on.
  const row = new Float32Array(w + 2 * reach);
  for (let y = 0; y < h; y++) {
    row.fill(plane[y * w] as number, 0, reach);
    row.set(plane.subarray(y * w, (y + 1) * w), reach);
    row.fill(plane[(y + 1) * w - 1] as number, reach + w);
    for (let x = 0; x < w; x++) {
      const at = x + reach;
      let value = (row[at] as number) * first;
      for (let far = 1; far <= reach; far++)
        value += ((row[at - far] as number) + (row[at + far] as number)) * (weights[far] as number);
      across[y * w + x] = value;
    }
  }
  for (let y = 0; y < h; y++) {
    const start = y * w;
    for (let x = 0; x < w; x++) out[start + x] = (across[start + x] as number) * first;
    for (let far = 1; far <= reach; far++) {
      const weight = weights[far] as number;
      const above = Math.max(0, y - far) * w;
      const below = Math.min(h - 1, y + far) * w;
      for (let x = 0; x < w; x++)
        out[start + x] =
          (out[start + x] as number) + ((across[above + x] as number) + (across[below + x] as number)) * weight;
    }
  }
  return out;
}

export function lightOf({ data, width, height }: Photo): Float32Array {
  const out = new Float32Array(width * height);
  for (let at = 0; at < out.length; at++) out[at] = lightness(data, at * 3) / 255;
  return out;
}

export interface Pen {
  /** Half the width of a line, in pixels. */
  thick: number;
  /** How little a change of light may be to get a line: 0 draws all, 1 hardly anything. */
  calm: number;
  /** How far lines run on, in pixels. */
  long: number;
  /** How much large dark areas are filled. */
  fill?: number;
  /** Where there would be too many of them, as on knitwear, most lines are left out. */
  isOpen?: boolean;
}

/** Lines where light turns to dark, as a pen would draw them: 1 is full ink. They follow the flow and so hold together. */
export function drawLines(
  light: Float32Array,
  flow: Flow,
  w: number,
  h: number,
  { thick, calm, long, fill = 0, isOpen }: Pen,
): Float32Array {
  const [fine, wide] = [blurred(light, w, h, thick), blurred(light, w, h, thick * 1.6)];
  for (let at = 0; at < fine.length; at++) fine[at] = (wide[at] as number) - (fine[at] as number);
  const lines = along(fine, flow, w, h, long, { stride: 2 });
  const least = 0.004 + 0.03 * calm;
  for (let at = 0; at < lines.length; at++) {
    const held = (lines[at] as number) - least + fill * Math.max(0, 0.2 - (wide[at] as number));
    lines[at] = 1 / (1 + Math.exp(-320 * held));
  }
  if (!isOpen) return lines;
  const crowd = soften(lines, w, h, 11 * thick);
  for (let at = 0; at < lines.length; at++)
    lines[at] = (lines[at] as number) * (1 - 0.9 * smooth(0.2, 0.34, crowd[at] as number));
  return lines;
}
