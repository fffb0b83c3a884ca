import { expect, test } from 'vitest';
import { goalOf, placeAt, Trail } from './course';
import { pageUnder } from './page-under';

test.each([
  ['let go below the middle', 0.5, 0, 0.14],
  ['let go above it', 0.6, 0, 1],
  ['pulled slowly', 0.3, 0.5, 0.14],
  ['thrown up', 0.2, 2, 1],
  ['thrown down', 0.95, -2, 0.14],
])('a sheet that is %s goes on to its place', (_, place, speed, goal) => {
  expect(goalOf(place, speed, 0.14)).toBe(goal);
});

test('a sheet starts as fast as the finger left it and is there soon, without swinging', () => {
  const places = Array.from({ length: 50 }, (_, step) => placeAt(0.3, 3, 1, step / 50));
  expect((placeAt(0.3, 3, 1, 0.001) - 0.3) / 0.001).toBeCloseTo(3, 0);
  expect(places.every((place, step) => place <= 1.001 && place >= (places[step - 1] ?? 0) - 0.001)).toBe(true);
  expect(places.at(-1)).toBeCloseTo(1, 3);
});

test('a finger that rests before it leaves throws nothing', () => {
  const trail = new Trail();
  for (const time of [0, 10, 20, 30]) trail.add(5 * time, time);
  expect([trail.speed(35), trail.speed(200)]).toEqual([5000, 0]);
});

const page = { width: 412, height: 915 };
test.each([
  ['the panel at rest', { place: 0.14, height: 549 }, { covered: 0, lift: 0 }],
  ['a panel half open', { place: 0.5, height: 549 }, { covered: 0.5, lift: 115 }],
  ['the panel open', { place: 1, height: 549 }, { covered: 1, lift: 390 }],
  ['a low sheet', { place: 1, height: 150 }, { covered: 1, lift: 0 }],
])('what %s does to the page', (_, sheet, expected) => {
  expect(pageUnder({ ...sheet, page })).toEqual(expected);
});
