import { randomUUID } from 'node:crypto';
import { rename, rm } from 'node:fs/promises';

/** Puts a file in its place once it is whole. Of one that can't be finished nothing stays. */
export async function writeWhole(path: string, write: (unfinished: string) => Promise<unknown>): Promise<void> {
  const unfinished = `${path}.${randomUUID()}.new`;
  try {
    await write(unfinished);
    await rename(unfinished, path);
  } catch (error) {
    await rm(unfinished, { force: true });
    throw error;
  }
}
