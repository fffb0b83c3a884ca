import { files, type Path } from './files';
import { HttpFailure, withAnswer } from './http';

interface DownloadOptions {
  signal?: AbortSignal | undefined;
  headers?: Record<string, string>;
  /** The total is -1 when the server doesn't tell it. */
  onProgress?: ((received: number, total: number) => void) | undefined;
}

/** Brings a file to the disk. It has its name only when it is whole. */
export async function download(
  url: string,
  to: Path,
  { signal, headers = {}, onProgress }: DownloadOptions = {},
): Promise<void> {
  const request = { method: 'GET', url, headers, signal, answerWithin: 60_000 } as const;
  await withAnswer(request, async ({ status, headers: about, body }) => {
    if (status !== 200 || !body) {
      const answer = { status, headers: about, body: '' };
      throw new HttpFailure('unreadable', `GET ${url} gave no file but the status ${status}.`, { answer });
    }
    // A compressed file's length tells nothing about what arrives.
    const total = about.has('content-encoding') ? -1 : Number(about.get('content-length') ?? -1);
    let received = 0;
    const counted = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
      transform(piece, stream) {
        stream.enqueue(piece);
        received += piece.length;
        onProgress?.(received, total);
      },
    });
    await files.write(to, body.pipeThrough(counted));
  });
}
