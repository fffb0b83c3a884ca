import type { DigestKind } from './hashers';

export const digests = {
  /** In lower-case hex. */
  async digest(kind: DigestKind, data: string | Uint8Array<ArrayBuffer> | Blob): Promise<string> {
    const { digestStream } = await import('./hashers');
    return digestStream(kind, new Blob([data]).stream());
  },
  /** Version 4. */
  uuid: (): string => crypto.randomUUID(),
};
