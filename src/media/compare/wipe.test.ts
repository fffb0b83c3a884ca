import { expect, test } from 'vitest';
import { cutShort, dividerAt, zoomsAt } from './wipe';

const wipe = { zoom: 1.1, sweeps: 6, period: 2000 };

test.each([
  [0, 1],
  [0.0001, 0.95],
  [0.9999, 0.05],
  [1.0001, 0.05],
  [5.9999, 0.95],
  [6.0001, 0.95],
  [6.9999, 1],
  [7, 1],
])('after %f sweeps the divider stands at %f', (time, place) => {
  expect(dividerAt(time, wipe)).toBeCloseTo(place, 2);
});

test.each([
  [0, 1.1, 1],
  [0.0001, 1.1, 1],
  [0.4, 1, 1.1],
  [1.0001, 1, 1.1],
  [1.4, 1.1, 1],
  [6.5, 1.1, 1],
])('after %f sweeps the pictures are %f and %f times as large', (time, first, second) => {
  const zooms = zoomsAt(time, wipe);
  expect(zooms.first).toBeCloseTo(first, 2);
  expect(zooms.second).toBeCloseTo(second, 2);
});

test.each([
  [1.3, 5.3],
  [2.3, 4.3],
  [4.5, 4.5],
  [6.5, 6.5],
])('a wipe %f sweeps old goes on from %f when its view leaves the screen', (time, rest) => {
  expect(cutShort(time, wipe)).toBeCloseTo(rest);
});
