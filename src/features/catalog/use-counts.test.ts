import { expect, test, vi } from 'vitest';
import { UseCounts } from './use-counts';

const sources = () => ({
  one: vi.fn(async (id: number) => id * 10),
  many: vi.fn(async (ids: readonly number[]) => new Map(ids.map((id) => [id, id * 10]))),
});
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('asks for each template once, and for several at a time', async () => {
  const backend = sources();
  const counts = new UseCounts(backend);
  expect(counts.of(1)).toBe(counts.of(1));
  await settled();
  expect(counts.of(1).value).toEqual({ kind: 'loaded', value: 10 });
  const total = counts.totalOf([1, 2, 3]);
  expect(total.value.kind).toBe('loading');
  await settled();
  expect(total.value).toEqual({ kind: 'loaded', value: 60 });
  expect(counts.of(3).value).toEqual({ kind: 'loaded', value: 30 });
  counts.totalOf([2, 3]);
  await settled();
  expect(backend.one.mock.calls).toEqual([[1]]);
  expect(backend.many.mock.calls).toEqual([[[2, 3]]]);
});

test('asks again for what failed or was left out', async () => {
  const backend = sources();
  const counts = new UseCounts(backend);
  backend.one.mockRejectedValueOnce(new Error('busy'));
  const first = counts.of(1);
  await settled();
  expect(first.value.kind).toBe('failed');
  backend.many.mockResolvedValueOnce(new Map([[2, 20]]));
  const total = counts.totalOf([1, 2]);
  await settled();
  expect(total.value).toEqual({ kind: 'loaded', value: 20 });
  const again = counts.of(1);
  await settled();
  expect(again.value).toEqual({ kind: 'loaded', value: 10 });
});

test("a template whose count was asked for with others doesn't wait for ever when that fails", async () => {
  const backend = sources();
  backend.many.mockRejectedValueOnce(new Error('busy'));
  const counts = new UseCounts(backend);
  counts.totalOf([1, 2]);
  const first = counts.of(1);
  await settled();
  expect(first.value.kind).toBe('failed');
});
