import { expect, test } from 'vitest';
import { type Photo, resize } from '../base/photo.ts';
import { enlarged } from './enlarged.ts';

const side = 120;

const striped = (dark: number, light: number): Photo => ({
  width: side,
  height: side,
  data: Uint8ClampedArray.from({ length: side * side * 3 }, (_, at) =>
    (Math.floor(at / 3) % side) % 12 < 6 ? dark : light,
  ),
});

/** How far apart the lights along a row are. */
const rangeOf = ({ data }: Photo) => {
  const row = data.subarray(side * 60 * 3 + 60, side * 60 * 3 + 300);
  return Math.max(...row) - Math.min(...row);
};

test.each([
  ['stripes that were taken out leave no lines', striped(90, 90), 0, 12],
  ['stripes that only got darker stay sharp', striped(10, 120), 100, 150],
])('%s', async (_, wanted, least, most) => {
  const photo = striped(20, 235);
  const [before, after] = await Promise.all([photo, wanted].map((one) => resize(one, side / 2, side / 2)));
  const range = rangeOf(await enlarged(photo, before as Photo, after as Photo));
  expect(range).toBeGreaterThanOrEqual(least);
  expect(range).toBeLessThan(most);
});
