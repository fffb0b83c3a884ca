import { files, type Path } from './files';
import { counting, HttpFailure, nameOf, withAnswer } from './http';

interface DownloadOptions {
  signal?: AbortSignal | undefined;
  /** How long the server may be silent, in milliseconds. */
  answerWithin?: number;
  /** The total is -1 when the server doesn't tell it. */
  onProgress?: ((received: number, total: number) => void) | undefined;
}

/** Brings a file to the disk. It has its name only when it is whole. */
export async function download(
  url: string,
  to: Path,
  { signal, answerWithin = 60_000, onProgress }: DownloadOptions = {},
): Promise<void> {
  const request = { method: 'GET', url, signal, answerWithin } as const;
  await withAnswer(request, async ({ status, headers, body }, waitOn) => {
    // Some networks answer with a page of their own. Kept, it would stand for the file for ever.
    const type = headers.get('content-type') ?? '';
    if (status !== 200 || !body || type.startsWith('text/html')) {
      const answer = { status, headers, body: '' };
      const found = `the status ${status} and "${type}"`;
      throw new HttpFailure('unreadable', `${nameOf('GET', url)} gave no file but ${found}.`, { answer });
    }
    // A compressed file's length tells nothing about what arrives.
    const total = headers.has('content-encoding') ? -1 : Number(headers.get('content-length') ?? -1);
    let received = 0;
    const counted = counting((size) => {
      waitOn();
      received += size;
      onProgress?.(received, total);
    });
    waitOn();
    await files.write(to, body.pipeThrough(counted));
  });
}
