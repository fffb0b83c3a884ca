import { expect, test } from 'vitest';
import { gridSize } from './grid-size';

test.each([
  ['a portrait', 1000, 1500, [848, 1280]],
  ['a landscape', 1536, 1024, [1280, 848]],
  ['a small one, which stays small', 300, 400, [288, 384]],
  ['a narrow strip', 4000, 30, [1280, 16]],
])('%s of %i x %i', (_, width, height, expected) => {
  const size = gridSize({ width, height }, 1280);
  expect([size.width, size.height]).toEqual(expected);
});
