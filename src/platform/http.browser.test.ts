/*
 * Puts streams that are slow, go silent or never end in place of fetch, and checks how sendHttp
 * and download finish. The limit of 500 ms holds for each piece, not for the whole answer. Two
 * tests share one path, so the first removes its file before the second expects none. The last
 * test needs the real fetch again.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { download } from './downloader';
import { files } from './files';
import { sendHttp } from './http';

/** A server that sends a letter every so many milliseconds, and after some goes silent or ends. */
function answerWith(letters: number, every: number, then: 'silence' | 'end'): void {
  vi.spyOn(window, 'fetch').mockImplementation(async (_, { signal } = {}) => {
    const body = new ReadableStream<Uint8Array>({
      async start(stream) {
        // This body knows nothing of the request's signal; unless the abort breaks it here, a
        // silent one would keep its reader waiting for ever.
        signal?.addEventListener('abort', () => stream.error(signal.reason));
        for (let sent = 0; sent < letters; sent++) {
          await new Promise((resolve) => setTimeout(resolve, every));
          stream.enqueue(new TextEncoder().encode('x'));
        }
        if (then === 'end') stream.close();
      },
    });
    return new Response(body);
  });
}
afterEach(() => vi.restoreAllMocks());

const request = { method: 'GET', url: '/slow', answerWithin: 500 } as const;
const path = '/cache/trial-http';

test('a slow answer may take its time', async () => {
  // Six letters 100 ms apart take 600 ms, more than the limit, but each one starts the wait anew.
  answerWith(6, 100, 'end');
  expect(await sendHttp(request)).toMatchObject({ body: 'xxxxxx' });
  await download('/slow', path, { answerWithin: 500 });
  expect(await files.readText(path)).toBe('xxxxxx');
  await files.remove(path);
});

test('an answer that stops in the middle is given up', async () => {
  answerWith(1, 0, 'silence');
  await expect(sendHttp(request)).rejects.toMatchObject({ kind: 'timeout' });
  await expect(download('/slow', path, { answerWithin: 500 })).rejects.toMatchObject({ kind: 'timeout' });
  expect(await files.exists(path)).toBe(false);
});

test('an answer without end is given up', async () => {
  const megabyte = new Uint8Array(2 ** 20);
  const endless = () => new ReadableStream({ pull: (stream) => stream.enqueue(megabyte) });
  vi.spyOn(window, 'fetch').mockImplementation(async () => new Response(endless()));
  // Eight pieces are exactly the 8 MiB that a text may have; the ninth goes over, and the
  // TypeError from counting becomes this kind.
  await expect(sendHttp(request)).rejects.toMatchObject({ kind: 'connection' });
});

test('no failure names the query, where the user’s id is', async () => {
  const url = '/__control/absent?uid=secret';
  const failures: [string, () => Promise<unknown>][] = [
    ['badResponse', () => sendHttp({ method: 'GET', url })],
    ['badResponse', () => sendHttp({ method: 'POST', url, body: new FormData() })],
    ['badResponse', () => download(url, path)],
    ['connection', () => sendHttp({ method: 'GET', url: 'http://localhost:1/absent?uid=secret' })],
  ];
  for (const [kind, ask] of failures) {
    const failure = await ask().catch((error) => error);
    expect(failure).toMatchObject({ kind, message: expect.stringMatching(/absent (?!.*secret)/) });
  }
});
