import { createMD5, createSHA1, createSHA256 } from 'hash-wasm';

const makers = { md5: createMD5, sha1: createSHA1, sha256: createSHA256 };
export type DigestKind = keyof typeof makers;

/** Works through a stream piece by piece, so that memory doesn't grow with its length. */
export async function digestStream(kind: DigestKind, stream: ReadableStream<Uint8Array>): Promise<string> {
  const hasher = await makers[kind]();
  for await (const piece of stream) hasher.update(piece);
  return hasher.digest('hex');
}
