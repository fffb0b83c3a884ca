import { expect, test } from 'vitest';
import { addWatermarkCopy, cornerBox, watermarkBox } from './watermark';

const rounded = ({ left, top, right, bottom }: ReturnType<typeof watermarkBox>) =>
  [left, top, right, bottom].map(Math.round);

test.each([
  [1000, 1000, [397, 824, 603, 897]],
  [100, 4000, [20, 3537, 80, 3558]],
])('the mark in a picture of %i x %i', (width, height, expected) => {
  expect(rounded(watermarkBox({ width, height }))).toEqual(expected);
});

test.each([
  [1000, 1600, 'left', 0.2, [63, 1459, 375, 1538]],
  [1000, 1600, 'right', 0.1, [656, 1491, 969, 1569]],
  [1600, 1000, 'right', 0.1, [1160, 860, 1560, 960]],
] as const)('a mark that shares a picture of %i x %i, on the %s', (width, height, corner, share, expected) => {
  expect(rounded(cornerBox({ width, height }, { width: 400, height: 100 }, corner, share))).toEqual(expected);
});

test('pictures of the magic brush have no mark', async () => {
  expect(await addWatermarkCopy('/painted.jpg', 30001)).toBe('/painted.jpg');
});
