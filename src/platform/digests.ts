import type { DigestKind } from './hashers';

/** Hashing a longer file here would cost frames. */
const longFile = 4 * 2 ** 20;

function digestInWorker(kind: DigestKind, file: Blob): Promise<string> {
  const worker = new Worker(new URL('./digest.worker.ts', import.meta.url), { type: 'module' });
  return new Promise<string>((resolve, reject) => {
    worker.onmessage = ({ data: { digest, problem } }) => (digest ? resolve(digest) : reject(new Error(problem)));
    worker.onerror = ({ message }) => reject(new Error(message || 'The worker for digests did not start.'));
    worker.postMessage({ kind, file });
  }).finally(() => worker.terminate());
}

export const digests = {
  /** In lower-case hex. */
  async digest(kind: DigestKind, data: string | Uint8Array<ArrayBuffer> | Blob): Promise<string> {
    const blob = data instanceof Blob ? data : new Blob([data]);
    if (blob.size >= longFile) return digestInWorker(kind, blob);
    const { digestStream } = await import('./hashers');
    return digestStream(kind, blob.stream());
  },
  /** Version 4. */
  uuid: (): string => crypto.randomUUID(),
};
