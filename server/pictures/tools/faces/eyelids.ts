import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask } from '../../base/photo.ts';
import type { Side } from './eyes.ts';
import type { FaceCanvas } from './face-canvas.ts';
import { levelEye } from './level-eye.ts';

/** Where makeup for an eye goes: from 0 to 1 each. */
export interface Eyelid {
  /** From the lashes to above the crease, ever softer. */
  shadow: Mask;
  /** Those of it that give an eye its depth: the outer corner and the crease. */
  deep: Mask;
  /** The middle of the lid, which catches the light. */
  shine: Mask;
  /** Around the inner corner. */
  corner: Mask;
  lashes: Mask;
  /** Below the lower lashes. */
  under: Mask;
  /** Between the lids. */
  eye: Mask;
  /** From corner to corner, in pixels of the photo. */
  long: number;
}

/** Follows the lid of an eye. `height`: how far up towards the brow colour goes, 1 is usual. */
export async function eyelidOf(canvas: FaceCanvas, side: Side, height: number): Promise<Eyelid> {
  const { photo } = canvas;
  const { width } = photo;
  const { top, bottom, brow, level, middle, long } = await levelEye(canvas, side);
  const mask = (): Mask => new Float32Array(photo.data.length / 3);
  const [shadow, deep, shine, corner, lashes, under, eye] = Array.from({ length: 7 }, mask) as [
    Mask,
    Mask,
    Mask,
    Mask,
    Mask,
    Mask,
    Mask,
  ];
  const [[cx, cy], reach] = [middle, long * 1.3];
  for (let y = Math.max(0, Math.floor(cy - reach)); y < Math.min(photo.height, cy + reach); y++)
    for (let x = Math.max(0, Math.floor(cx - reach)); x < Math.min(width, cx + reach); x++) {
      const [u, v] = level([x, y]);
      if (u < -0.35 || u > 1.2) continue;
      // Beyond the outer corner the line goes on upwards, as lashes do.
      const edge = top(u) + Math.min(0, u) * 0.45;
      const above = edge - v;
      const at = y * width + x;
      const isOpen = v < bottom(u) && u > 0 ? smooth(0.005, -0.025, above) : 0;
      const far = clamp(edge - brow(u), 0.18, 0.48) * height;
      const corners = smooth(-0.3, 0.12, u) * smooth(1.02, 0.62, u);
      const up01 = above / far;
      const soft = above > 0 ? smooth(0.98, 0.18, up01) : smooth(-0.06, 0, above);
      eye[at] = isOpen * smooth(0, -0.03, v - bottom(u)) * smooth(0, 0.08, u) * smooth(1, 0.92, u);
      shadow[at] = soft * corners * (1 - isOpen);
      deep[at] = (shadow[at] as number) * Math.max(smooth(0.5, 0.05, u), 0.7 * smooth(0.16, 0, Math.abs(up01 - 0.42)));
      shine[at] = soft * smooth(0.28, 0, Math.abs(u - 0.52)) * smooth(0.32, 0, Math.abs(up01 - 0.2)) * (1 - isOpen);
      corner[at] = smooth(0.17, 0.04, Math.hypot(u - 1, (v - bottom(1)) * 1.2)) * (1 - isOpen);
      const below = v - bottom(u);
      if (above < 0)
        under[at] =
          smooth(-0.015, 0.01, below) * smooth(0.16, 0.01, below) * smooth(-0.12, 0.1, u) * smooth(0.95, 0.45, u);
      const thick = 0.028 + 0.04 * smooth(0.9, 0.1, u);
      lashes[at] =
        smooth(thick, thick * 0.3, Math.abs(above - thick * 0.4)) * smooth(-0.14, 0.02, u) * smooth(1, 0.8, u);
    }
  return { shadow, deep, shine, corner, lashes, under, eye, long: long * canvas.scale };
}
