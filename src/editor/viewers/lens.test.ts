import { expect, test } from 'vitest';
import { lensPlace } from './lens';

const area = { width: 400, height: 800 };
const margins = { side: 16, top: 80 };

test.each([
  ['far from the left corner: there', [300, 100], 16, [300, 100]],
  ['below it: there', [50, 600], 16, [50, 600]],
  ['near it: in the other one', [100, 120], 288, [100, 120]],
  ['at the very corner: nothing from outside', [0, 0], 288, [38.4, 38.4]],
  ['at the opposite corner', [400, 800], 16, [361.6, 761.6]],
])('%s', (_, [x = 0, y = 0], left, middle) => {
  const place = lensPlace({ x, y }, area, margins);
  expect(place.corner).toEqual({ x: left, y: 80 });
  expect([place.middle.x, place.middle.y]).toEqual(middle);
});
