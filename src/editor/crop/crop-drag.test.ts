import { describe, expect, test } from 'vitest';
import { rect } from '../../../tests/rect';
import { cropHandleHitTest, dragCropWindow } from './crop-drag';

const [left, top, right, bottom] = [1, 2, 4, 8];

test.each([
  ['around a corner', 135, 62, left + top],
  ['its reach ends before the point', 140, 100, top],
  ['within a corner and an edge', 115, 120, left + top],
  ['beside the left edge', 115, 250, left],
  ['at the upper edge', 200, 119, top],
  ['outside the right edge', 319, 250, right],
  ['below the lower edge', 200, 419, bottom],
  ['in the middle', 200, 250, 0],
  ['far away', 20, 20, 0],
])('takes hold of an edge or a corner: %s', (_, x, y, edges) => {
  expect(cropHandleHitTest(rect(100, 100, 300, 400), { x, y })).toBe(edges);
});

describe('dragging edges of a window', () => {
  const bounds = rect(0, 0, 400, 600);
  const any = { min: 0, max: Number.POSITIVE_INFINITY };
  const square = { min: 1, max: 1 };
  const window = rect(100, 100, 300, 300);
  test.each([
    ['an edge follows the finger', left, 30, 99, any, rect(130, 100, 300, 300)],
    ['past the other edge: 50 pixels are left', left, 900, 0, any, rect(250, 100, 300, 300)],
    ['past the bounds', right + bottom, 900, 900, any, rect(100, 100, 400, 600)],
    ['a range stops an edge', right, 90, 0, { min: 0.5, max: 1.25 }, rect(100, 100, 350, 300)],
    ['a range stops a corner', right + bottom, -100, 100, { min: 0.5, max: 2 }, rect(100, 100, 250, 400)],
    ['square, wider than high', right + bottom, 30, 10, square, rect(100, 100, 330, 330)],
    ['square, higher than wide', right + bottom, 10, 30, square, rect(100, 100, 330, 330)],
    ['square, inwards from the other corner', left + top, 40, 60, square, rect(140, 140, 300, 300)],
    ['square, past the bounds', right + bottom, 900, 0, square, rect(100, 100, 400, 400)],
    ['square, by one edge: grows on both sides', right, 50, 0, square, rect(100, 75, 350, 325)],
    ['square, by one edge: slides along the bounds', bottom, 0, 250, square, rect(0, 100, 400, 500)],
    ['nothing held', 0, 50, 50, square, window],
  ])('%s', (_, edges, x, y, range, expected) => {
    expect(dragCropWindow(window, edges, { x, y }, range, bounds)).toEqual(expected);
  });
});
