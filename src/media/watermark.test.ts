import { expect, test } from 'vitest';
import { watermarkBox } from './watermark';

test.each([
  [1000, 1000, [397, 824, 603, 897]],
  [100, 4000, [20, 3537, 80, 3558]],
])('the mark in a picture of %i x %i', (width, height, expected) => {
  const { left, top, right, bottom } = watermarkBox({ width, height });
  expect([left, top, right, bottom].map(Math.round)).toEqual(expected);
});
