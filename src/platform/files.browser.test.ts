import { expect, test } from 'vitest';
import { files } from './files';

test('what earlier runs left unfinished goes, what is being written stays', async () => {
  await files.write('/.unfinished/left-over', 'x');
  const slow = new ReadableStream<Uint8Array>({
    async pull(stream) {
      stream.enqueue(new Uint8Array(1000));
      await new Promise((resolve) => setTimeout(resolve, 100));
      stream.close();
    },
  });
  const writing = files.write('/cache/trial-slow', slow);
  await new Promise((resolve) => setTimeout(resolve, 50));
  await files.removeLeftovers();
  await writing;
  expect(await files.size('/cache/trial-slow')).toBe(1000);
  expect(await files.list('/.unfinished')).toEqual([]);
});

test('a write that fails leaves nothing behind', async () => {
  await files.write('/cache/trial-gone', 'x');
  const gone = await files.open('/cache/trial-gone');
  await files.remove('/cache/trial-gone');
  await expect(files.write('/cache/trial-copy', gone)).rejects.toThrow();
  await expect(files.write('/cache/trial-copy', gone.stream())).rejects.toThrow();
  expect(await files.exists('/cache/trial-copy')).toBe(false);
  expect(await files.list('/.unfinished')).toEqual([]);
});

test('a file can be read while it is written anew', async () => {
  const path = '/cache/trial-busy';
  await files.write(path, 'x');
  let isWriting = true;
  const rewriting = (async () => {
    for (let round = 0; round < 30; round++) await files.write(path, 'x');
    isWriting = false;
  })();
  while (isWriting) expect(await files.readText(path)).toBe('x');
  await rewriting;
});
