import { expect, test } from 'vitest';
import type { Rect } from '../../platform/window';
import { scaledBoxes, selectMainBoxes } from './boxes';

const box = (width: number, height: number, left = 0, top = 0): Rect => ({
  left,
  top,
  right: left + width,
  bottom: top + height,
});

test.each([
  ['no one', [], []],
  ['the three largest of four', [box(40, 40), box(60, 60), box(50, 50), box(45, 45)], [60, 50, 45]],
  ['not who stands in the background', [box(10, 10), box(40, 40), box(50, 50)], [50, 40]],
  ['the only one, however small', [box(2, 2)], [2]],
  ['the larger one of two small', [box(2, 2), box(3, 3)], [3]],
])('takes as main subjects %s', (_, found, widths) => {
  const chosen = selectMainBoxes(found, { width: 100, height: 100 });
  expect(chosen.map(({ left, right }) => right - left)).toEqual(widths);
});

test('boxes move with a photo that is shown at another size', () => {
  const boxes = [box(100, 50, 20, 10), box(300, 300, -10, -10)];
  expect(scaledBoxes(boxes, { width: 200, height: 100 }, { width: 100, height: 50 })).toEqual([
    { left: 10, top: 5, right: 60, bottom: 30 },
    { left: 0, top: 0, right: 100, bottom: 50 },
  ]);
});
