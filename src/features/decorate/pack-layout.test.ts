import { expect, test } from 'vitest';
import { packLayout, placeOnPhoto, placeSingle } from './pack-layout';

const layout = { width: 1000, height: 1000 };
const photo = { left: 50, top: 100, right: 450, bottom: 300 };

test.each([
  ['the upper left corner', [0, 0, 250, 250], [50, 100]],
  ['the lower right corner', [750, 750, 250, 250], [400, 250]],
  ['the middle', [375, 375, 250, 250], [225, 175]],
])('a loose sticker keeps to %s of a photo of another shape', (_, rect, [x, y]) => {
  expect(placeOnPhoto(rect, layout, photo)).toEqual({ size: { width: 50, height: 50 }, position: { x, y } });
});

test('what is as wide as its layout lies in the middle', () => {
  const { size, position } = placeOnPhoto([0, 0, 1000, 100], layout, photo);
  expect([size.width, position]).toEqual([200, { x: 150, y: 100 }]);
});

test('without a size, a layout suits no photo', () => {
  expect(() => placeOnPhoto([0, 0, 10, 10], { width: 0, height: 0 }, photo)).toThrow();
});

test.each([
  ['where it belongs', [20, 10, 275, 275], 0, { size: 100, x: 70, y: 110 }],
  ['a little beside the one before it', [20, 10, 275, 275], 1, { size: 100, x: 84, y: 124 }],
  ['on the photo, when that ends before', [380, 500, 275, 275], 0, { size: 100, x: 350, y: 200 }],
  ['smaller on a photo that is lower than it', [0, 0, 1100, 1100], 0, { size: 200, x: 50, y: 100 }],
])('a single sticker lies %s', (_, rect, count, { size, x, y }) => {
  expect(placeSingle(rect, count, photo)).toEqual({ size: { width: size, height: size }, position: { x, y } });
});

test('a layout needs its pieces, and each of them its type', () => {
  expect(packLayout.read({ children: [{ type: 'STICKER' }] }).pieces).toEqual([
    { type: 'STICKER', rect: [], image: '', isLocked: false, isPhoto: false },
  ]);
  for (const damaged of [{}, { children: [{ image: 'a.png' }] }, { width: '9', children: [] }]) {
    expect(() => packLayout.read(damaged)).toThrow();
  }
});
