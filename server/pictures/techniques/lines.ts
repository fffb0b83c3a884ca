import { along, type Flow } from '../base/flow.ts';
import type { Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';

/** A blur that keeps to its radius, also where that is less than a pixel. */
export function blurred(plane: Float32Array, w: number, h: number, sigma: number): Float32Array {
  const reach = Math.ceil(sigma * 2.6);
  const weights = Float32Array.from({ length: reach + 1 }, (_, step) => Math.exp(-(step * step) / (2 * sigma * sigma)));
  const sum = weights.reduce((all, weight, step) => all + (step ? 2 * weight : weight), 0);
  for (let step = 0; step <= reach; step++) weights[step] = (weights[step] as number) / sum;
  const pass = (from: Float32Array, count: number, lines: number, step: number, stride: number) => {
    const to = new Float32Array(from.length);
    for (let line = 0; line < lines; line++) {
      const start = line * stride;
      for (let k = 0; k < count; k++) {
        let value = (from[start + k * step] as number) * (weights[0] as number);
        for (let far = 1; far <= reach; far++) {
          const [before, after] = [Math.max(0, k - far), Math.min(count - 1, k + far)];
          value +=
            ((from[start + before * step] as number) + (from[start + after * step] as number)) *
            (weights[far] as number);
        }
        to[start + k * step] = value;
      }
    }
    return to;
  };
  return pass(pass(plane, w, h, 1, w), h, w, w, 1);
}

export const lightOf = ({ data, width, height }: Photo) =>
  new Float32Array(width * height).map((_, at) => lightness(data, at * 3) / 255);

export interface Pen {
  /** Half the width of a line, in pixels. */
  thick: number;
  /** How little a change of light may be to get a line: 0 draws all, 1 hardly anything. */
  calm: number;
  /** How far lines run on, in pixels. */
  long: number;
  /** How much large dark areas are filled. */
  fill?: number;
}

/** Lines where light turns to dark, as a pen would draw them: 1 is full ink. They follow the flow and so hold together. */
export function drawLines(
  light: Float32Array,
  flow: Flow,
  w: number,
  h: number,
  { thick, calm, long, fill = 0 }: Pen,
): Float32Array {
  const [fine, wide] = [blurred(light, w, h, thick), blurred(light, w, h, thick * 1.6)];
  const edge = fine.map((value, at) => (wide[at] as number) - value);
  const held = along(edge, flow, w, h, long);
  const least = 0.004 + 0.03 * calm;
  return held.map((value, at) => {
    const ink = 0.5 + 0.5 * Math.tanh((value - least + fill * Math.max(0, 0.2 - (wide[at] as number))) * 160);
    return ink;
  });
}
