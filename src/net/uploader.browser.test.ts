/*
 * Runs the uploader against a test backend and reads back the requests it noted. The uploader
 * remembers keys by content digest in module state, which a reset of the backend doesn't clear, so
 * each test makes files with new content.
 */
import { beforeEach, expect, test } from 'vitest';
import { backend } from '../../tests/backend';
import { CancelledException, mapApiError, UploadFailedException } from './errors';
import { uploadDrawImage, uploadFile } from './uploader';

let count = 0;
/**
 * The page's start time and a counter make the content new on each call, so a digest from an
 * earlier test can't answer for it.
 */
const photo = (name = 'photo.JPEG', content = `picture ${performance.timeOrigin} ${count++}`) =>
  new File([content], name, { type: 'image/jpeg' });

beforeEach(() => backend.reset());

test('sends a file once, with all that its credential holds', async () => {
  const file = photo();
  const key = await uploadFile(file);
  // The digest covers the content and not the name, so the renamed copy gets the remembered key.
  // Neither a second credential nor a second upload is asked for.
  expect(await uploadFile(new File([file], 'the same.png'))).toBe(key);

  const credentials = await backend.requests('/app_token/v2');
  expect(credentials.map(({ query }) => query.cropped_image_hash)).toEqual([
    expect.stringMatching(/^[0-9a-f]{40}\.JPEG$/),
  ]);
  const uploads = await backend.requests('/upload');
  expect(uploads).toHaveLength(1);
  expect(uploads[0]?.headers).not.toHaveProperty('uid');
  expect(uploads[0]?.query).toEqual({});
  const parts = uploads[0]?.body as { name: string; file?: string; size?: number }[];
  expect(parts[0]).toMatchObject({ name: 'key', value: key });
  // `uploadFile` appends the file after the credential's fields, so it is the last part.
  expect(parts.at(-1)).toMatchObject({ name: 'file', file: 'photo.JPEG', size: file.size });
  expect(parts.some(({ name }) => name === 'upload_host')).toBe(false);
});

test('remembers the last ten files', async () => {
  const files = Array.from({ length: 11 }, () => photo());
  for (const file of files) await uploadFile(file);
  await uploadFile(files[10] as File);
  expect(await backend.requests('/upload')).toHaveLength(11);
  // The eleventh file pushed out the first, so this one is sent again and the count goes from 11
  // to 12.
  await uploadFile(files[0] as File);
  expect(await backend.requests('/upload')).toHaveLength(12);
});

test.each([
  ['the credential names no host', { path: '/app_token/v2', status: 200, body: { key: 'k' } }, 'upload_host'],
  ['the host refuses', { path: '/upload', status: 403, body: '<Error>AccessDenied</Error>' }, '403'],
  ['the connection breaks', { path: '/upload', drop: true, times: 10 }, 'failed on its way'],
])('fails when %s and forgets the file', async (_, answer, message) => {
  const file = photo();
  // The row is spread last, so its own `times` wins: 10 for the broken connection, 3 for the
  // others.
  await backend.answer({ times: 3, ...answer });
  const failure = await uploadDrawImage(file).catch((error) => error);
  expect(failure).toBeInstanceOf(UploadFailedException);
  expect(failure).toMatchObject({ message: 'Upload fail', cause: { message: expect.stringContaining(message) } });
  await backend.reset();
  expect(await uploadFile(file)).toMatch(/\.JPEG$/);
});

test('tells of a cancelled upload as cancelled', async () => {
  const end = new AbortController();
  await backend.answer({ path: '/upload', delay: 5000 });
  // The abort comes long before the 5000 ms answer. `uploadDrawImage` then passes the failure on
  // unwrapped, which lets `mapApiError` tell it from a failed upload.
  setTimeout(() => end.abort(), 300);
  const failure = mapApiError(await uploadDrawImage(photo(), end.signal).catch((error) => error));
  expect(failure).toBeInstanceOf(CancelledException);
});
