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
