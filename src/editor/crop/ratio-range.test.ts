import { expect, test } from 'vitest';
import { anyRatio, clampRatio, lyingRatio, photosRatio, resolveRatioRange, standingRatio } from './ratio-range';

test.each([
  ['any', anyRatio, 3.7],
  ['a range', { min: 0.5, max: 2 }, 2],
  ["the photo's", photosRatio, 3 / 4],
  ['lying', lyingRatio, 4 / 3],
  ['standing', standingRatio, 3 / 4],
])('the ratio nearest to 3.7 for a photo of 600 x 800: %s', (_, range, nearest) => {
  expect(clampRatio(3.7, resolveRatioRange(range, { width: 600, height: 800 }))).toBe(nearest);
});
