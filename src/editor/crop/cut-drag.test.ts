import { expect, test } from 'vitest';
import { rect } from '../../../tests/rect';
import { dragCut, gripOn } from './cut-drag';

const [left, top, right, bottom] = [1, 2, 4, 8];
const all = left + top + right + bottom;

test.each([
  ['the mark of a side', 10, 268, left],
  ['beside it', 11, 250, 0],
  ['a corner', 318, 418, right + bottom],
  ['the middle', 100, 150, all],
  ['far from all marks', 60, 60, 0],
])('a finger takes hold of a box: %s', (_, x, y, edges) => {
  expect(gripOn(rect(0, 100, 300, 400), rect(0, 0, 400, 600), { x, y })).toBe(edges);
});

const photo = rect(0, 0, 400, 600);
const narrow = rect(0, 0, 100, 300);
test.each([
  [
    'the box goes along, up to the edge of the photo',
    rect(100, 100, 300, 300),
    all,
    500,
    -30,
    photo,
    [200, 70, 400, 270],
  ],
  ['a side of a quarter is left', rect(0, 0, 200, 200), right, -900, 0, photo, [0, 0, 100, 200]],
  ['it gets no steeper than 3:7', rect(0, 0, 400, 600), right, -900, 0, photo, [0, 0, 600 / (7 / 3), 600]],
  ['a photo that is steeper can be left as it is', narrow, left, 20, 0, narrow, [0, 0, 100, 300]],
  ['… and cut without a jump', narrow, bottom, 0, -10, narrow, [0, 0, 100, 290]],
])('%s', (_, box, edges, x, y, bounds, expected) => {
  const cut = dragCut(box, edges, { x, y }, bounds);
  expect([cut.left, cut.top, cut.right, cut.bottom].map(Math.round)).toEqual(expected.map(Math.round));
});
