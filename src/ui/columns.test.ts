import { expect, test } from 'vitest';
import { intoColumns } from './columns';

test('photos keep their order from top to bottom; no column runs ahead, and what comes later moves nothing', () => {
  const [tall, square, wide] = ['2', '1', '0.5'].map((height) => ({ width: 1, height: Number(height), name: height }));
  const photos = [tall, square, wide, square, tall, wide, wide].filter((photo) => photo !== undefined);
  const heights = (count: number) =>
    intoColumns(photos.slice(0, count), 2).map((column) => column.map(({ name }) => name));
  expect(heights(7)).toEqual([
    ['2', '2'],
    ['1', '0.5', '1', '0.5', '0.5'],
  ]);
  expect(heights(4)).toEqual([['2'], ['1', '0.5', '1']]);
});
