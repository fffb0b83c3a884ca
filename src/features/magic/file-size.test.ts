import { expect, test } from 'vitest';
import { capExportSize } from './file-size';

test.each([
  [2048, 1365, 912, 608],
  [2000, 1500, 864, 648],
  [1024, 1024, 744, 744],
  [800, 600, 800, 600],
  [801, 601, 800, 600],
  [1030, 10, 1016, 8],
  [1030, 7, 1016, 8],
  [20_000, 100, 1016, 8],
  [100, 20_000, 8, 1016],
  [1, 1, 8, 8],
])('a cut of %d x %d is sent as %d x %d', (width, height, sentWidth, sentHeight) => {
  expect(capExportSize({ width, height })).toEqual({ width: sentWidth, height: sentHeight });
});
