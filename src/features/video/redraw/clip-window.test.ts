import { expect, test } from 'vitest';
import { type ClipWindow, firstWindow, movedTo, stripScale, viewOf, withEndAt, withStartAt } from './clip-window';

const part = (start: number, end: number): ClipWindow => ({ start, length: end - start });

test.each([
  ['the start', withStartAt, 3000, part(0, 10_000), part(3000, 10_000)],
  ['the start back', withStartAt, 0, part(3000, 10_000), part(0, 10_000)],
  ['the start before the clip', withStartAt, -500, part(1000, 5000), part(0, 5000)],
  ['the start too close to the end', withStartAt, 9000, part(4000, 10_000), part(9000, 11_000)],
  ['the start to the very end', withStartAt, 99_000, part(4000, 10_000), part(58_000, 60_000)],
  ['the end', withEndAt, 7000, part(2000, 10_000), part(2000, 7000)],
  ['the end of a short one further left', withEndAt, 5000, part(4000, 6000), part(3000, 5000)],
  ['the end too far', withEndAt, 20_000, part(2000, 12_000), part(10_000, 20_000)],
  ['the end after the clip', withEndAt, 70_000, part(55_000, 58_000), part(55_000, 60_000)],
  ['all', movedTo, 30_000, part(2000, 6000), part(30_000, 34_000)],
  ['all too far', movedTo, 70_000, part(2000, 6000), part(56_000, 60_000)],
])('moving %s', (_, move, to, before, after) => {
  expect(move(to, before, 60_000)).toEqual(after);
});

test.each([
  [8000, { span: 10_000, lead: 4000, maxZoom: 1, tiles: 7 }, part(0, 8000), { zoom: 1, scroll: 3000 }],
  [60_000, { span: 37_500, lead: 17_750, maxZoom: 2.34375, tiles: 20 }, part(0, 10_000), { zoom: 1, scroll: 4000 }],
])('a clip of %i ms is shown with its first part in the middle', (duration, scale, first, view) => {
  expect(stripScale(duration)).toMatchObject(scale);
  expect(firstWindow(duration)).toEqual(first);
  expect(viewOf(first, stripScale(duration))).toEqual(view);
});
