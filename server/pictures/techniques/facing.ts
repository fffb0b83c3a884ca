import type { Size } from '../../art/kit/picture.ts';
import { inflate } from '../../art/kit/volume.ts';
import type { Mask } from '../base/photo.ts';

/** A part of a figure, and which way its surface faces. */
export interface Lump {
  part: Mask;
  surface: { x: Float32Array; y: Float32Array };
  round: number;
}

export const lumpOf = (part: Mask, { width, height }: Size, round: number): Lump => ({
  part,
  surface: inflate(part, width, height, 1.15),
  round,
});

/** How much of each place of a figure faces the lamp, which is at the upper left. `relief`: how high the clay lies on its lumps. */
export function facingLamp(relief: Float32Array, lumps: readonly Lump[], { width: w, height: h }: Size, unit: number) {
  const step = Math.max(1, Math.round(unit));
  const facing = new Float64Array(w * h);
  for (let y = 0, at = 0; y < h; y++) {
    const [row, up, down] = [y * w, Math.max(0, y - step) * w, Math.min(h - 1, y + step) * w];
    for (let x = 0; x < w; x++, at++) {
      const [left, right] = [row + Math.max(0, x - step), row + Math.min(w - 1, x + step)];
      let nx = ((relief[left] as number) - (relief[right] as number)) / 2 / step;
      let ny = ((relief[up + x] as number) - (relief[down + x] as number)) / 2 / step;
      for (const { part, surface, round } of lumps) {
        nx += round * (surface.x[at] as number) * (part[at] as number);
        ny += round * (surface.y[at] as number) * (part[at] as number);
      }
      facing[at] = (-0.48 * nx - 0.6 * ny + 0.64) / Math.hypot(nx, ny, 1);
    }
  }
  return facing;
}
