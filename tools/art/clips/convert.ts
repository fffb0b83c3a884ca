import { copyFile, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { runFfmpeg } from '../../../server/clips/ffmpeg.ts';

/** Lends a folder that goes when the work is done. */
export async function inPassingFolder<T>(work: (folder: string) => Promise<T>): Promise<T> {
  const folder = await mkdtemp(join(tmpdir(), 'art-'));
  try {
    return await work(folder);
  } finally {
    await rm(folder, { recursive: true });
  }
}

/** Makes a file from another one, which FFmpeg sees under the name "from". */
export const convert = (from: string, to: string, options: string): Promise<void> =>
  inPassingFolder(async (folder) => {
    await copyFile(from, join(folder, 'from'));
    await runFfmpeg(folder, ['-i', 'from', ...options.split(' '), basename(to)]);
    await copyFile(join(folder, basename(to)), to);
  });
