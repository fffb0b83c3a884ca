import type { GraphModel } from '@tensorflow/tfjs-converter';
import { type Tensor, tidy } from '@tensorflow/tfjs-core';
import type { FoundObject } from '../detection';
import { wholeOf } from '../rects';
import { withoutDoubles } from './candidates';
import { fitIntoSquare, squareTensor } from './tensors';

const side = 512;
const leastScore = 0.4;

/** Finds things of 80 classes. */
export function findObjects(model: GraphModel, picture: ImageBitmap): FoundObject[] {
  const { paint, toPicture } = fitIntoSquare(picture, wholeOf(picture), side);
  const values = tidy(() => {
    const output = model.execute(squareTensor(side, [1, 0], paint), 'tower_0/detections') as Tensor;
    return output.dataSync<'float32'>();
  });
  const found: FoundObject[] = [];
  for (let row = 0; row < values.length; row += 6) {
    const [left = 0, top = 0, right = 0, bottom = 0, raw = 0, classId = 0] = values.subarray(row, row + 6);
    // The model's 0.35 means what 0.5 means to the app.
    const score = Math.max(0, raw) ** 0.66;
    if (score >= leastScore) found.push({ ...toPicture({ left, top, right, bottom }), score, classId });
  }
  return withoutDoubles(found, 0.8);
}
