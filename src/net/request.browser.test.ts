import { beforeEach, expect, test, vi } from 'vitest';
import { backend } from '../../tests/backend';
import { listOf, text } from '../common/record';
import { appPrefs } from '../data/settings';
import { showTextsIn } from '../l10n/texts';
import { fetchFilterCounts, fetchHomeConfig } from './api/lists';
import { CancelledException, mapApiError, retryAfterSeconds, ServerException } from './errors';
import { apiGet, cachedDownloadRequest, postJsonWithRetry, type RequestOptions } from './request';

const path = '/nsfw_words';
const words = listOf(text);
const ask = (options?: RequestOptions) => apiGet(path, words, options);
/** A browser sends a request again by itself when a connection that it used before breaks. */
const broken = { drop: true, times: 10 };
const good = { path, status: 200, body: ['good'] };

beforeEach(() => backend.reset());

test('says with every request who asks', async () => {
  await fetchFilterCounts([101, 102]);
  const [request] = await backend.requests('/config/filter/count/v2');
  const id = appPrefs.deviceId.get();
  expect(request?.query).toEqual({ model_ids: ['101', '102'], uid: id });
  expect(request?.headers).toMatchObject({
    uid: id,
    'accept-language': 'en',
    'x-app-user-agent': expect.stringMatching(/^VexaAI\/\d+\.\d+\.\d+\+\d+ \(android\)$/),
    store: 'googleplay',
    env: 'PRO',
  });
});

test.each([
  [
    { status: 500, body: { message: 'busy', code: 123, status: 7 } },
    { code: 500, status: 7, message: 'busy' },
  ],
  [
    { status: 404, body: { message: 'x' } },
    { code: 404, status: 404, message: 'x' },
  ],
  [
    { status: 502, body: '<html>' },
    { code: 502, status: undefined, message: expect.stringContaining('502') },
  ],
  [
    { status: 200, body: '<html>' },
    { code: 200, message: expect.stringContaining('JSON') },
  ],
  [
    { status: 200, body: ['a', 7] },
    { code: 200, message: expect.stringContaining('[1]: a text expected') },
  ],
  [broken, { code: undefined, status: undefined }],
])('tells what was wrong with %j', async (answer, expected) => {
  await backend.answer({ path, ...answer });
  const failure = mapApiError(await ask().catch((error) => error));
  expect(failure).toBeInstanceOf(ServerException);
  expect(failure).toMatchObject(expected);
  expect(mapApiError(failure)).toBe(failure);
});

test.each([
  ['30', 30],
  ['0', 0],
  ['12, 40', 12],
  ['soon', 0],
  ['Wed, 21 Oct 2026 07:28:00 GMT', 0],
])('reads how long to wait from "%s"', (value, seconds) => {
  const answer = { status: 429, headers: new Headers({ 'retry-after': value }), body: '' };
  expect(retryAfterSeconds(answer)).toBe(seconds);
});

test('tries again as often as it may, and never asks twice for a job that was accepted', async () => {
  await backend.answer({ path, status: 500, times: 2 });
  await backend.answer(good);
  expect(await ask({ attempts: 3 })).toEqual(['good']);
  expect(await backend.requests(path)).toHaveLength(3);

  const start = (isRepeatable = false) => postJsonWithRetry('/draw', words, {}, { attempts: 2, isRepeatable });
  await backend.answer({ path: '/draw', status: 500, times: 2 });
  await expect(start()).rejects.toMatchObject({ kind: 'badResponse' });
  await backend.answer({ path: '/draw', status: 200, body: '{"draw_req' });
  await expect(start()).rejects.toMatchObject({ kind: 'unreadable' });
  expect(await backend.requests('/draw')).toHaveLength(3);

  const brokenOff = () => new ReadableStream({ start: (stream) => stream.error(new TypeError('network error')) });
  const sent = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response(brokenOff()));
  await expect(start()).rejects.toMatchObject({ kind: 'connection' });
  expect(sent).toHaveBeenCalledTimes(1);
  await expect(start(true)).rejects.toMatchObject({ kind: 'connection' });
  expect(sent).toHaveBeenCalledTimes(3);
  sent.mockRestore();
});

test('gives up a GET that gets no answer, but waits for a POST', async () => {
  await backend.answer({ path, delay: 600 });
  await expect(ask({ connectTimeout: 50 })).rejects.toMatchObject({ kind: 'timeout' });
  await backend.answer({ path: '/draw', delay: 600, status: 200, body: [] });
  expect(await postJsonWithRetry('/draw', words, {}, { connectTimeout: 50 })).toEqual([]);
});

test.each(['while it waits for the answer', 'between two attempts'])('ends at once when cancelled %s', async (when) => {
  const isWaiting = when.startsWith('while');
  await backend.answer(isWaiting ? { path, delay: 5000 } : { path, status: 500 });
  const end = new AbortController();
  const reason = new Error('page closed');
  const answer = ask({ attempts: 2, wait: 5000, signal: end.signal }).catch((error) => error);
  await expect.poll(() => backend.requests(path)).toHaveLength(1);
  const begin = performance.now();
  end.abort(reason);
  const failure = mapApiError(await answer);
  expect(failure).toBeInstanceOf(CancelledException);
  expect(failure).toMatchObject({ cause: { cause: reason } });
  expect(performance.now() - begin).toBeLessThan(2000);
  expect(await backend.requests(path)).toHaveLength(1);
});

test('asks once for a list that may be kept', async () => {
  await backend.answer(good);
  expect(await ask(cachedDownloadRequest(60_000))).toEqual(['good']);
  expect(await ask(cachedDownloadRequest(60_000))).toEqual(['good']);
  expect(await backend.requests(path)).toHaveLength(1);
  await backend.answer({ ...good, body: ['newer'] });
  expect(await ask(cachedDownloadRequest(0))).toEqual(['newer']);
});

test('keeps the answers of each language apart', async () => {
  await backend.answer(good);
  await ask(cachedDownloadRequest(60_000));
  await backend.answer({ ...good, body: ['gut'] });
  await showTextsIn('de');
  expect(await ask(cachedDownloadRequest(60_000))).toEqual(['gut']);
  await showTextsIn('en');
  expect(await ask(cachedDownloadRequest(60_000))).toEqual(['good']);
});

test('does not trust an answer that was stored while the clock was ahead', async () => {
  await backend.answer({ ...good, times: 2 });
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 });
  await ask(cachedDownloadRequest(60_000)).finally(() => vi.useRealTimers());
  await ask(cachedDownloadRequest(60_000));
  expect(await backend.requests(path)).toHaveLength(2);
});

test.each([
  [{}, 'new'],
  [{ etag: '"1"' }, 'new'],
  [{ 'cache-control': 'no-cache' }, 'new'],
  [{ expires: new Date(Date.now() + 600_000).toUTCString() }, 'good'],
  [{ 'cache-control': 'max-age=60' }, 'good'],
])('keeps an answer with %j for hard times; the next one is the %s one', async (headers, next) => {
  const cached = () => ask({ cache: { mode: 'cache' } });
  await backend.answer({ ...good, headers });
  await cached();
  await backend.answer({ path, status: 500 });
  expect(await cached()).toEqual(['good']);
  await backend.answer({ ...good, body: ['new'] });
  expect(await cached()).toEqual([next]);
});

test('falls back to the last good answer, but not when the user is refused', async () => {
  const options: RequestOptions = { cache: { mode: 'refresh', maxAge: 60_000 } };
  await backend.answer({ ...good, headers: { 'cache-control': 'max-age=60' } });
  await ask(options);
  for (const bad of [{ status: 500 }, { status: 200, body: '<html>' }, { status: 200, body: [7] }]) {
    await backend.answer({ path, ...bad });
    expect(await ask(options)).toEqual(['good']);
  }
  await backend.answer({ path, status: 401 });
  await expect(ask(options)).rejects.toMatchObject({ kind: 'badResponse' });
  await backend.answer({ ...good, body: ['not to be kept'], headers: { 'cache-control': 'no-store' } });
  expect(await ask(options)).toEqual(['not to be kept']);
  await backend.answer({ path, status: 500 });
  expect(await ask(options)).toEqual(['good']);
});

test('reads the home document', async () => {
  expect((await fetchHomeConfig()).tabs.length).toBeGreaterThan(3);
});
