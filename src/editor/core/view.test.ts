import { describe, expect, test } from 'vitest';
import { wholeOf } from '../../platform/rects';
import { fitted, moved, moveTime, rectToView, settled, toPhoto, toView, type View, zoomed } from './view';

const photo = wholeOf({ width: 1000, height: 500 });
const area = wholeOf({ width: 400, height: 400 });
const rounded = ({ x, y, scale }: View) => [x, y, scale].map((value) => Math.round(value * 1000) / 1000);

test('shows all of a photo, or fills the area with it', () => {
  expect(fitted(photo, area, false)).toEqual({ scale: 0.4, x: 0, y: 100 });
  expect(fitted(photo, area, true)).toEqual({ scale: 0.8, x: -200, y: 0 });
  const part = { left: 200, top: 100, right: 300, bottom: 300 };
  expect(rectToView(fitted(part, area, false), part)).toEqual({ left: 100, top: 0, right: 300, bottom: 400 });
});

test('a point of the photo stays under the finger that zooms and moves it', () => {
  const finger = { x: 130, y: 220 };
  const view = fitted(photo, area, false);
  const place = toPhoto(view, finger);
  const after = moved(zoomed(view, 2.5, finger), { x: 20, y: -30 });
  expect(toView(after, place)).toEqual({ x: 150, y: 190 });
});

describe('settles within its limits', () => {
  const whole = { fills: false, most: 5 };
  const filled = { fills: true, most: 2 };
  test.each([
    ['too small: all of it', whole, { x: 90, y: 90, scale: 0.2 }, [0, 100, 0.4]],
    ['too large: around the fingers', whole, { x: -1000, y: -400, scale: 4 }, [-400, -100, 2]],
    ['an empty strip at the left', whole, { x: 50, y: -100, scale: 1 }, [0, -100, 1]],
    ['an empty strip at the lower edge', whole, { x: -100, y: -300, scale: 1 }, [-100, -100, 1]],
    ['higher than the photo: in the middle', whole, { x: -50, y: 5, scale: 0.5 }, [-50, 75, 0.5]],
    ['at rest', whole, { x: -50, y: 75, scale: 0.5 }, [-50, 75, 0.5]],
    ['below the size that fills the area', filled, { x: 0, y: 100, scale: 0.4 }, [-200, 0, 0.8]],
    ['dragged too far', filled, { x: -500, y: 20, scale: 0.8 }, [-400, 0, 0.8]],
  ])('%s', (_, limits, view, expected) => {
    const rest = settled(view, photo, area, limits, { x: 200, y: 200 });
    expect(rounded(rest)).toEqual(expected);
    expect(rounded(settled(rest, photo, area, limits, { x: 9, y: 9 }))).toEqual(expected);
  });
});

test.each([
  [{ x: 2, y: 0, scale: 1 }, 0],
  [{ x: 3, y: 4, scale: 1 }, 25],
  [{ x: 300, y: 0, scale: 1 }, 200],
  [{ x: 0, y: 0, scale: 1.2 }, 100],
  [{ x: 0, y: 0, scale: 2 }, 200],
])('a move to %o takes %i ms', (to, time) => {
  expect(moveTime({ x: 0, y: 0, scale: 1 }, to, { pixel: 5, scale: 500 })).toBeCloseTo(time);
});
