import type { Size } from '../../art/kit/picture.ts';
import type { Mask } from '../base/photo.ts';
import type { Box } from '../base/things.ts';

/** So much of a photo's width may go with what stands at its side, and so near to the edge that has to reach. */
const [most, near] = [0.4, 0.15];

/** Whether what was painted over can be cropped away without losing anybody else's face. `faces` are in the pixels of `seen`. */
export function isAtSide(painted: Mask, { width, height }: Size, faces: readonly Box[], seen: Size): boolean {
  let [left, right] = [width, -1];
  for (const [at, value] of painted.entries()) {
    if (value < 0.5) continue;
    left = Math.min(left, at % width);
    right = Math.max(right, at % width);
  }
  const isLeft = left < width * near;
  if (right < 0 || isLeft === right > width * (1 - near)) return false;
  const [from, to] = isLeft ? [0, right / width] : [left / width, 1];
  if (to - from > most) return false;
  return faces.every((face) => {
    const [x, y] = [(face.left + face.right) / 2 / seen.width, (face.top + face.bottom) / 2 / seen.height];
    return x < from || x > to || (painted[Math.floor(y * height) * width + Math.floor(x * width)] as number) > 0.5;
  });
}
