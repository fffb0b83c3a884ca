import { expect, test } from 'vitest';
import { fitUnderPixelCap, sizeOfFreeCut } from './pixel-cap';

test.each([
  [4000, 3000],
  [1920, 1080],
  [100, 100],
])('%i x %i keeps its shape and stays just below the cap', (width, height) => {
  const capped = fitUnderPixelCap({ width, height });
  const most = Math.min(width, Math.sqrt((921_600 * width) / height));
  expect(capped.width / capped.height).toBeCloseTo(width / height);
  expect(most - capped.width).toBeGreaterThanOrEqual(0);
  expect(most - capped.width).toBeLessThan(1);
});

test('one dot stays one', () => {
  expect(fitUnderPixelCap({ width: 1, height: 1 })).toEqual({ width: 1, height: 1 });
});

test.each([
  [2000, 1000, [1357, 678]],
  [300, 200, [384, 256]],
  [800, 1000, undefined],
  [1280, 720, undefined],
])('a free cut of %i x %i is handed on as %o', (width, height, expected) => {
  const size = sizeOfFreeCut({ width, height });
  expect(size && [Math.trunc(size.width), Math.trunc(size.height)]).toEqual(expected);
});
