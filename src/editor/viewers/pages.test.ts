import { expect, test } from 'vitest';
import { dragged, pageAfterSwipe } from './pages';

/** A picture that can slide by so much to either side before its edge is there. */
const picture = (room: number) => (step: number) => Math.sign(step) * Math.min(room, Math.abs(step));

test.each([
  ['a whole picture turns the pages', 1, 0.3, 0, 1.3],
  ['a zoomed one slides first', 1, 0.3, 0.2, 1.1],
  ['as long as there is more of it', 1, 0.3, 0.5, 1],
  ['pages that stand askew come to their place before it slides', 1.2, -0.3, 1, 1],
  ['and go on when it has no more', 1.2, -0.4, 0.1, 0.9],
  ['to the next one', 1.2, 0.3, 1, 1.5],
  ['before the first page they are heavy', 0, -0.4, 0, -0.1],
  ['behind the last one, too', 2.1, 0.4, 0, 2.2],
  ['but come back with the finger', -0.1, 0.05, 0, -0.05],
])('%s', (_, position, step, room, expected) => {
  expect(dragged(position, step, 2, picture(room))).toBeCloseTo(expected);
});

test.each([
  [1.4, 0, 1],
  [1.6, 0, 2],
  [1.1, 20, 1],
  [1.2, 3, 2],
  [1.9, -20, 2],
  [1.8, -3, 1],
  [-0.2, -9, 0],
  [2.2, 9, 2],
])('pages left at %d with a speed of %d come to rest at %i', (position, speed, expected) => {
  expect(pageAfterSwipe(position, speed, 2)).toBe(expected);
});
