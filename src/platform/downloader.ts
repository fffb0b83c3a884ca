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
    if (status !== 200 || !body) {
      const answer = { status, headers, body: '' };
      throw new HttpFailure('unreadable', `${nameOf('GET', url)} gave no file but the status ${status}.`, { answer });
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
