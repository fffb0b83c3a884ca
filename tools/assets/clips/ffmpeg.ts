/*
 * Runs ffmpeg as a child process and lends temporary folders to work in.
 */
import { execFile } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';

const run = promisify(execFile);

/**
 * Options are split at each space, so no value may contain one.
 */
export const ffmpeg = (from: string, to: string, options: string) =>
  run('ffmpeg', ['-v', 'error', '-i', from, ...options.split(' '), to]);

/** Lends a folder that goes when the work is done. */
export async function inPassingFolder<T>(work: (folder: string) => Promise<T>): Promise<T> {
  const folder = await mkdtemp(join(tmpdir(), 'assets-'));
  try {
    return await work(folder);
  } finally {
    // Runs after a failure too.
    await rm(folder, { recursive: true });
  }
}
