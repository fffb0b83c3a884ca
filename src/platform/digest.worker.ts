import { type DigestKind, digestStream } from './hashers';

/** Works out the digest of one file. */
addEventListener('message', async ({ data: { kind, file } }: MessageEvent<{ kind: DigestKind; file: Blob }>) => {
  try {
    postMessage({ digest: await digestStream(kind, file.stream()) });
  } catch (error) {
    postMessage({ problem: String(error) });
  }
});
