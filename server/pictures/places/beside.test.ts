/*
 * Checks how far down the ground beside a silhouette counts as open, and how a small picture is
 * scaled onto its foot. The masks hold no faces, so no candidate position is skipped for one.
 */
import { expect, it } from 'vitest';
import { Picture } from '../../art/kit/picture.ts';
import { roomBeside, stood } from './beside.ts';
import type { People } from './frame.ts';

const size = { width: 100, height: 100 };
const peopleWhere = (isThere: (x: number, y: number) => boolean): People => ({
  photo: { ...size, data: new Uint8ClampedArray(30_000) },
  mask: new Float32Array(10_000).map((_, at) => Number(isThere(at % 100, Math.floor(at / 100)))),
  faces: [],
});

// The scan starts at the horizon, so the hat's band in rows 11 to 19 can't stop it, while full
// cover stops it at once.
it.each([
  ['down to a shoulder', (_: number, y: number) => y > 60, 60],
  ['below the brim of a hat', (_: number, y: number) => y > 10 && y < 20, 99],
  ['only above the horizon beside long hair', () => true, 50],
])('finds room %s', (_, isThere, open) => {
  expect(Math.abs(roomBeside(size, peopleWhere(isThere), 1, 0.1).open - open)).toBeLessThan(5);
});

it('finds the free strip between somebody and the edge', () => {
  const { x } = roomBeside(
    size,
    peopleWhere((x) => x > 20),
    -1,
    0.08,
  );
  // The outermost candidate, 50 - 42 = 8, is free already, and a later one wins only if it's over
  // 5% more open.
  expect(x).toBeLessThan(14);
});

it('sets a small picture on its foot, as tall as wanted', () => {
  const thing = Picture.paint({ width: 10, height: 10 }, () => [1, 1, 1]);
  // One pixel of the thing becomes four, so its top is at 90 - 10 * 4 = 50 and its last row is 89.
  const { data } = stood(size, thing, { x: 50, foot: 90, tall: 40 }, { foot: 10, tall: 10 });
  const rows = Array.from({ length: 100 }, (_, y) => y).filter((y) => (data[(y * 100 + 50) * 4] as number) > 0.5);
  expect([rows[0], rows.at(-1)]).toEqual([50, 89]);
});
