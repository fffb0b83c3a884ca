import { readFile, rename, writeFile } from 'node:fs/promises';
import { writeWhole } from './whole-file.ts';

/** Keeps a record for later starts. The one before it stays beside it, since a failing disk damages what is newest. */
export function keepRecord(path: string, value: unknown): Promise<void> {
  return writeWhole(path, async (unfinished) => {
    await writeFile(unfinished, JSON.stringify(value));
    // There may be none.
    await rename(path, `${path}.earlier`).catch(() => undefined);
  });
}

/** Nothing, where it was never kept or can't be read any more. */
export async function readRecord<T>(path: string): Promise<T | undefined> {
  for (const file of [path, `${path}.earlier`]) {
    try {
      return JSON.parse(await readFile(file, 'utf8'));
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ENOENT') console.error(`${file} can't be read:`, error);
    }
  }
  return undefined;
}
