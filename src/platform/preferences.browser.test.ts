import { beforeEach, expect, test, vi } from 'vitest';
import { files } from './files';
import { FilePreferences } from './preferences';

const path = '/data/preferences.json';

/** What a new start of the app finds. */
async function startAgain() {
  const preferences = new FilePreferences();
  await preferences.load();
  return preferences;
}

beforeEach(() => files.remove('/data', { recursive: true }).catch(() => undefined));

test('values are there after a new start, each with its type', async () => {
  const before = await startAgain();
  const values = { flag: false, count: 2 ** 40, share: 0.5, name: 'ä', list: ['a', ''] };
  expect(await Promise.all(Object.entries(values).map(([key, value]) => before.set(key, value)))).not.toContain(false);
  void before.set('gone', 1);
  await before.remove('gone');

  const after = await startAgain();
  expect(after.getBool('flag')).toBe(false);
  expect(after.getInt('count')).toBe(2 ** 40);
  expect(after.getReal('share')).toBe(0.5);
  expect(after.getText('name')).toBe('ä');
  expect(after.getTextList('list')).toEqual(['a', '']);
  expect(after.getText('gone')).toBeUndefined();
  expect(() => after.getInt('share')).toThrow('another type');
});

test('a thousand writes in a row reach the disk together', async () => {
  const preferences = await startAgain();
  const write = vi.spyOn(files, 'write');
  await Promise.all(Array.from({ length: 1000 }, (_, index) => preferences.set(`key${index}`, index)));
  expect(write).toHaveBeenCalledTimes(1);
  write.mockRestore();
  expect((await startAgain()).keys().size).toBe(1000);
});

test.each(['{"flag":tr', '', 'null', '["flag"]'])('a damaged file (%j) is kept aside', async (content) => {
  await files.write(path, content);
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const preferences = await startAgain();
  const aside = /kept as (\S+damaged-\d+)/.exec(String(log.mock.calls))?.[1] ?? '';
  log.mockRestore();
  expect(await files.readText(aside)).toBe(content);
  expect(preferences.keys().size).toBe(0);
  expect(await preferences.set('flag', true)).toBe(true);
});

test('what a damaged file held before its last write is there', async () => {
  const preferences = await startAgain();
  for (const count of [1, 2, 3]) await preferences.set('count', count);
  await files.write(path, '{"cou');
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  expect((await startAgain()).getInt('count')).toBe(2);
  log.mockRestore();
});

test('a write that fails says so, and the next one stores its value too', async () => {
  const preferences = await startAgain();
  vi.spyOn(files, 'write').mockRejectedValueOnce(new Error('The disk is full.'));
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  expect(await preferences.set('first', 1)).toBe(false);
  expect(await preferences.set('second', 2)).toBe(true);
  log.mockRestore();
  expect((await startAgain()).getInt('first')).toBe(1);
});
