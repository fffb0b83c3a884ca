import { expect, test, vi } from 'vitest';
import { int, record, required } from '../common/record';
import { files } from '../platform/files';
import { AppStorage } from './app-storage';

const codec = record({ a: required('a', int) });
const kept = { persistent: true };
const temporaryFile = '/cache/.storage/6162.store';
const lastingFile = '/data/.storage/6162.store';

test('the last of several writes stays, and reads see it before it is on the disk', async () => {
  const storage = new AppStorage();
  const writes = [1, 2, 3].map((a) => storage.write('ab', codec, { a }));
  expect(await storage.read('ab', codec)).toEqual({ a: 3 });
  await Promise.all(writes);
  expect(await files.readText(temporaryFile)).toBe('{"a":3}');
  expect(await new AppStorage().read('ab', codec)).toEqual({ a: 3 });
});

test('a temporary record becomes a lasting one when it is asked for as such', async () => {
  const storage = new AppStorage();
  await storage.write('ab', codec, { a: 1 });
  expect(await storage.read('ab', codec, kept)).toEqual({ a: 1 });
  expect(await storage.read('ab', codec)).toBeUndefined();
  await files.remove(lastingFile);
  expect(await Promise.all([storage.read('ab', codec, kept), storage.read('ab', codec, kept)])).toEqual([
    undefined,
    undefined,
  ]);
});

test.each(['{"a":', '{"a":"text"}', new Uint8Array([0x22, 0xff, 0x22])])(
  'a damaged record (%j) is kept aside and harms no other',
  async (content) => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const storage = new AppStorage();
    await storage.write('cd', codec, { a: 1 });
    await files.write(temporaryFile, content);
    expect(await storage.read('ab', codec)).toBeUndefined();
    const aside = /kept as (\S+damaged-\d+)/.exec(String(log.mock.calls))?.[1] ?? '';
    expect(await files.size(aside)).toBeGreaterThan(0);
    expect(await files.exists(temporaryFile)).toBe(false);
    expect(await storage.read('cd', codec)).toEqual({ a: 1 });
    log.mockRestore();
  },
);

test('a write that fails leaves the old record', async () => {
  const storage = new AppStorage();
  await storage.write('ab', codec, { a: 1 });
  const broken = { ...codec, write: () => ({ a: 1n }) };
  await expect(storage.write('ab', broken, { a: 2 })).rejects.toThrow('BigInt');
  expect(await storage.read('ab', codec)).toEqual({ a: 1 });
  expect(await files.list('/.unfinished')).toEqual([]);
});

test('keys have 1 to 64 characters', async () => {
  const storage = new AppStorage();
  await storage.write('k'.repeat(64), codec, { a: 1 });
  for (const key of ['', 'k'.repeat(65)]) await expect(storage.read(key, codec)).rejects.toThrow('Key len 1~64.');
});
