import { expect, test } from 'vitest';
import { intoColumns } from './columns';

test('photos keep their order from top to bottom; no column runs ahead, and what comes later moves nothing', () => {
  const [tall, square, wide] = [1 / 2, 1, 2];
  const photos = [tall, square, wide, square, tall, wide, wide];
  const columnsOf = (count: number) => intoColumns(photos.slice(0, count), 2, (ratio) => ratio);
  expect(columnsOf(7)).toEqual([
    [tall, tall],
    [square, wide, square, wide, wide],
  ]);
  expect(columnsOf(4)).toEqual([[tall], [square, wide, square]]);
});
