import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { kept } from './pictures/kept.ts';
import { keepRecord, readRecord } from './records.ts';

const folder = mkdtempSync(join(tmpdir(), 'records-'));
beforeAll(() => {
  process.env.BACKEND_DATA = folder;
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});
afterAll(() => rmSync(folder, { recursive: true }));

test('a damaged record gives what stood there before, or nothing', async () => {
  const path = join(folder, 'people.json');
  for (const people of [['a'], ['a', 'b'], ['a', 'b', 'c']]) await keepRecord(path, people);
  expect(await readRecord(path)).toEqual(['a', 'b', 'c']);
  writeFileSync(path, '["a", "b"');
  expect(await readRecord(path)).toEqual(['a', 'b']);
  writeFileSync(`${path}.earlier`, '');
  expect(await readRecord(path)).toBeUndefined();
});

test('what was found in a photo is found anew once its file is damaged', async () => {
  // The folder comes into being with the first file in it.
  await kept('other', async () => 1);
  writeFileSync(join(folder, 'kept', 'faces'), 'damaged');
  expect(await kept('faces', async () => 2)).toBe(2);
  expect(readdirSync(join(folder, 'kept')).sort()).toEqual(['faces', 'other']);
});
