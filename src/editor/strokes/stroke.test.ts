import { expect, test } from 'vitest';
import { type Brush, extended, finished } from './stroke';

const brush = (kind: Brush['kind'], width: number): Brush => ({ kind, erases: false, width, opacity: 1 });
const along = (...places: number[]) => places.map((x) => ({ x, y: 0 }));

test.each([
  { width: 2, places: [0, 1, 2, 2.5, 3.5], kept: [0, 1, 2.5] },
  { width: 2, places: [0, 0, 0.5, 1, 1.5], kept: [0, 0, 1.5] },
  { width: 40, places: [0, 3, 12, 13, 14, 23.5], kept: [0, 3, 14] },
])('places that lie too close to the last one are left out: $places', ({ width, places, kept }) => {
  expect(extended({ brush: brush('soft', width), points: [] }, along(...places)).points).toEqual(along(...kept));
});

test.each([
  { what: 'a tap', kind: 'line', points: along(0), kept: 0 },
  { what: 'two places', kind: 'soft', points: along(0, 9), kept: 0 },
  { what: 'three places', kind: 'soft', points: along(0, 9, 18), kept: 3 },
  { what: 'a lasso whose ends lie too far apart', kind: 'lasso', points: along(0, 65, 30), kept: 0 },
  { what: 'a lasso whose ends nearly meet', kind: 'lasso', points: along(0, 57, 15), kept: 4 },
] as const)('$what: $kept places are kept', ({ kind, points, kept }) => {
  expect(finished({ brush: brush(kind, 10), points })?.points.length ?? 0).toBe(kept);
});
