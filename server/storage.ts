import { mkdir, readdir, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';

/** Makes a folder of what the backend keeps between its starts. Tests name a place of their own. */
async function made(name: string): Promise<string> {
  const folder = join(process.env.BACKEND_DATA ?? join(import.meta.dirname, '..', '.data'), name);
  await mkdir(folder, { recursive: true });
  return folder;
}

/** Files that are still coming in. */
export const incomingFolder = () => made('incoming');
/** What the app has uploaded, each file under its key. */
export const uploadsFolder = () => made('uploads');
/** Finished clips by the id of their render. */
export const clipsFolder = () => made('clips');
/** Pictures that were drawn for the user. */
export const picturesFolder = () => made('pictures');
/** What the pages show that friends are sent to. */
export const sharedFolder = () => made('shared');
/** What was found in photos, and other things that take long to work out. */
export const keptFolder = () => made('kept');
/** People who are known from their selfies, and the sets of portraits that were asked for. */
export const portraitsFolder = () => made('portraits');
/** Drawn places for clips without a picture. */
export const scenesFolder = () => made('scenes');

const longestWork = 60 * 60 * 1000;

/** Removes what processes have left that ended in the middle of their work. */
export async function removeLeftovers(): Promise<void> {
  for (const name of ['incoming', 'clips', 'pictures', 'shared', 'kept', 'portraits', 'scenes']) {
    const folder = await made(name);
    const isUnfinished = (file: string) => name === 'incoming' || /^making-|\.new$/.test(file);
    for (const file of (await readdir(folder)).filter(isUnfinished)) {
      const path = join(folder, file);
      const changed = await stat(path).catch(() => undefined);
      if (changed && Date.now() - changed.mtimeMs > longestWork) await rm(path, { recursive: true, force: true });
    }
  }
}

export const mediaFolder = join(import.meta.dirname, 'media');
