import { expect, it } from 'vitest';
import type { Face } from '../base/faces.ts';
import { seated } from './table.ts';
import { inView } from './views.ts';

const [width, height] = [120, 100];

/** Somebody whose head begins at a row, and whom the photo cuts off below. */
const somebody = (crown: number, isAtTable: boolean) => ({
  photo: { width, height, data: new Uint8ClampedArray(width * height * 3).fill(90) },
  mask: new Float32Array(width * height).map((_, at) => Number(at >= crown * width && at % width > 20)),
  faces: [{ score: 1, points: [], roll: 0, left: 50, right: 70, top: crown + 5, bottom: crown + 30 } satisfies Face],
  isAtTable,
});

it.each([
  ['sits at a table', somebody(30, true), true],
  ['stands', somebody(30, false), false],
  ['would lose hair at the upper edge', somebody(6, true), false],
])('sets a table before those who need one: who %s', async (_, people, expected) => {
  const [there, { front = [] }] = seated(people, inView('lake-day-1'));
  const [table] = front;
  expect(table !== undefined).toBe(expected);
  // Nobody ends in the air: each column is somebody or table down to the lower edge.
  const drawn = await table?.draw({ width, height }, there);
  const open = [...there.mask.keys()].filter(
    (at) => at >= 50 * width && at % width > 20 && !there.mask[at] && !drawn?.data[at * 4 + 3],
  );
  expect(open).toEqual([]);
});
