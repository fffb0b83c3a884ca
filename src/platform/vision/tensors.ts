import { type Tensor, tensor4d } from '@tensorflow/tfjs-core';
import type { Rect } from '../window';

/** Paints a square and gives its colours as a model wants them: each value times `scale` plus `shift`. */
export function squareTensor(
  side: number,
  [scale, shift]: readonly [number, number],
  paint: (canvas: OffscreenCanvasRenderingContext2D) => void,
): Tensor {
  const canvas = new OffscreenCanvas(side, side).getContext('2d', {
    willReadFrequently: true,
  }) as OffscreenCanvasRenderingContext2D;
  canvas.fillRect(0, 0, side, side);
  // Without it, the grain of a large photo leads the models astray.
  canvas.imageSmoothingQuality = 'medium';
  paint(canvas);
  const { data } = canvas.getImageData(0, 0, side, side);
  const values = new Float32Array(side * side * 3);
  for (let pixel = 0; pixel < side * side; pixel++) {
    for (let color = 0; color < 3; color++) {
      values[pixel * 3 + color] = (data[pixel * 4 + color] as number) * scale + shift;
    }
  }
  return tensor4d(values, [1, side, side, 3]);
}

/** Fits a part of a picture into a square without stretching it, since models know true proportions only. */
export function fitIntoSquare(picture: ImageBitmap, part: Rect, side: number) {
  const width = part.right - part.left;
  const height = part.bottom - part.top;
  const scale = side / Math.max(width, height);
  const [x, y] = [(side - width * scale) / 2, (side - height * scale) / 2];
  return {
    paint(canvas: OffscreenCanvasRenderingContext2D) {
      canvas.drawImage(picture, part.left, part.top, width, height, x, y, width * scale, height * scale);
    },
    /** From a box in the square to the same one in the picture. */
    toPicture: (box: Rect): Rect => ({
      left: part.left + (box.left - x) / scale,
      top: part.top + (box.top - y) / scale,
      right: part.left + (box.right - x) / scale,
      bottom: part.top + (box.bottom - y) / scale,
    }),
  };
}
