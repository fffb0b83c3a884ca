import { fstatSync, openSync, readSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { type Frames, runFfmpeg } from './ffmpeg.ts';

/** A film's raw frames, each of so many bytes. They wait on the disk, since they would fill the memory. */
export async function unroll(folder: string, args: string[], length: number) {
  await runFfmpeg(folder, [...args, '-f', 'rawvideo', 'frames']);
  const path = join(folder, 'frames');
  const file = openSync(path, 'r');
  // What is open can still be read, and goes with this process, however that ends.
  rmSync(path);
  const bytes = new Uint8Array(length);
  return {
    count: Math.floor(fstatSync(file).size / length),
    draw(index: number) {
      readSync(file, bytes, 0, length, index * length);
      return bytes;
    },
  } satisfies Frames;
}
