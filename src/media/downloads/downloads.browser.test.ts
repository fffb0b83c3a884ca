import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { backend } from '../../../tests/backend';
import { initAppDirectories, temporaryDirectory } from '../../data/directories';
import { files } from '../../platform/files';
import { preferences } from '../../platform/preferences';
import { cacheFileName, downloadManager } from './download-manager';
import { cachedVideoPath, FileCache } from './file-cache';
import { cacheOpenScreenFile } from './open-screen-cache';
import { readPictureSize } from './read-brought';

const path = '/config/stickers';
const folder = '/cache/trial-downloads';
const address = () => `${location.origin}${path}?${crypto.randomUUID()}`;

beforeAll(initAppDirectories);
beforeEach(() => backend.reset());

test.each([
  ['https://a.example/b/c.png?x=1.gif', 'image', '.png'],
  ['https://a.example/c.webp', 'image', '.webp'],
  ['https://a.example/c.jpeg2', 'image', '.jpg'],
  ['https://a.example/c.a%2F', 'video', '.mp4'],
  ['https://a.example', 'other', '.bytes'],
] as const)('keeps %s as a file of its kind', async (url, kind, ending) => {
  expect(await cacheFileName(url, kind)).toMatch(new RegExp(`^[0-9a-f]{64}\\${ending}$`));
});

test('brings a file once for all who ask, and not again when it is there', async () => {
  await backend.answer({ path, status: 200, body: 'content', delay: 300 });
  const url = address();
  const onProgress = vi.fn();
  const ask = () => downloadManager.download(url, 'other', folder, { onProgress });
  const [first, second] = await Promise.all([ask(), ask()]);
  expect(second).toBe(first);
  expect(await files.readText(first)).toBe('content');
  await ask();
  expect(onProgress.mock.lastCall).toEqual([7, 7]);
  expect(await backend.requests(path)).toHaveLength(1);
});

test('ends a transfer only when nobody waits for it, and can begin it anew at once', async () => {
  await backend.answer({ path, status: 200, body: 'content', delay: 500, times: 3 });
  const url = address();
  const ask = (signal?: AbortSignal) => downloadManager.download(url, 'other', folder, { signal });
  const impatient = new AbortController();
  const patient = ask();
  const left = ask(impatient.signal);
  setTimeout(() => impatient.abort(), 100);
  await expect(left).rejects.toMatchObject({ kind: 'cancel' });
  const file = await patient;
  expect(await backend.requests(path)).toHaveLength(1);

  await files.remove(file);
  const alone = new AbortController();
  const cancelled = ask(alone.signal);
  setTimeout(() => alone.abort(), 100);
  await expect(cancelled).rejects.toMatchObject({ kind: 'cancel' });
  expect(await files.exists(file)).toBe(false);
  expect(await files.readText(await ask())).toBe('content');
});

test('tells why there is no file, leaves none behind and tries again', async () => {
  const url = address();
  const ask = () => downloadManager.download(url, 'other', folder);
  await backend.answer({ path, status: 400, body: '<Code>ExpiredToken</Code>' });
  await expect(ask()).rejects.toMatchObject({
    answer: { status: 400, body: expect.stringContaining('ExpiredToken') },
  });
  expect(await files.exists(`${folder}/${await cacheFileName(url, 'other')}`)).toBe(false);
  await backend.answer({ path, status: 200, body: 'content' });
  expect(await files.readText(await ask())).toBe('content');
});

test('a picture that arrived damaged is fetched anew', async () => {
  const whole = await (await fetch('/assets/images/app_icon_192.png')).arrayBuffer();
  const damaged = [new Blob(['<h1>Log in</h1>']), new Blob([whole.slice(0, whole.byteLength / 2)])];
  const served = vi.spyOn(window, 'fetch');
  for (const body of damaged) served.mockResolvedValueOnce(new Response(body));
  served.mockResolvedValueOnce(new Response(whole));
  const url = address();
  const read = async () => readPictureSize(await downloadManager.download(url, 'image', folder));
  for (const _ of damaged) await expect(read()).rejects.toThrow();
  expect(await read()).toEqual({ width: 192, height: 192 });
  served.mockRestore();
});

test('a cache keeps what was used last and forgets what is too old', async () => {
  await backend.answer({ path, status: 200, body: 'content', times: 9 });
  const [a, b, c] = [address(), address(), address()];
  const name = crypto.randomUUID();
  const kept = async () => (await files.list(`${temporaryDirectory()}/${name}`)).map((file) => file.name).sort();
  const names = async (...urls: string[]) => (await Promise.all(urls.map((url) => cacheFileName(url, 'image')))).sort();

  const cache = new FileCache(name, 'image', { capacity: 2 });
  for (const url of [a, b, a, c]) await cache.get(url);
  expect(await kept()).toEqual(await names(a, c));

  const nextRun = new FileCache(name, 'image', { capacity: 2 });
  await nextRun.get(b);
  expect(await kept()).toEqual(await names(b, c));

  const clock = { ...(await import('../../common/clock')).systemClock, now: () => Date.now() + 31 * 24 * 3600 * 1000 };
  await new FileCache(name, 'image', { clock }).get(a);
  expect(await kept()).toEqual(await names(a));
});

test('a clip is played from its address when the disk is full', async () => {
  await backend.answer({ path, status: 200, body: 'content' });
  const url = address();
  const write = vi.spyOn(files, 'write').mockRejectedValue(new DOMException('', 'QuotaExceededError'));
  expect(await cachedVideoPath(url)).toBe(url);
  write.mockRestore();
  await backend.answer({ path, status: 404, body: '' });
  await expect(cachedVideoPath(url)).rejects.toThrow();
});

test('a greeting picture is fetched once for each version; the old one stays until the new one is there', async () => {
  await preferences.load();
  const folder = `${temporaryDirectory()}/open_screen/2`;
  const kept = async () =>
    Promise.all((await files.list(folder)).map(({ name }) => files.readText(`${folder}/${name}`)));
  const store = (version: string) => cacheOpenScreenFile(2, 'origin', address(), version);

  await backend.answer({ path, status: 200, body: 'first' });
  for (let start = 0; start < 2; start++) await store('../1');
  await backend.answer({ path, status: 404, body: '' });
  await expect(store('2')).rejects.toThrow();
  expect(await kept()).toEqual(['first']);
  await backend.answer({ path, status: 200, body: 'second' });
  await store('2');
  expect(await kept()).toEqual(['second']);
});
