import { appLogWarning } from '../../common/logger';
import { galleryDirectory } from '../../data/directories';
import type { GalleryItem } from '../../data/gallery-item';
import { cacheFileName } from '../../media/downloads/download-manager';
import { files } from '../../platform/files';

/** Clips, and their first frames. */
const clipName = /\.mp4$|^t_\d+\.png$/;

/** The names of a work's files, also of a clip that is still on its way. */
async function namesOf({ targetPath, targetCoverPath, targetUrl }: GalleryItem): Promise<(string | undefined)[]> {
  const clip = targetPath ?? (targetUrl && (await cacheFileName(targetUrl, 'video')));
  return [clip, targetCoverPath].map((path) => path?.split('/').at(-1));
}

/** Removes what a killed app has left of works that it was deleting, or only begun to look at. */
export async function removeLostClips(restore: () => Promise<readonly GalleryItem[]>): Promise<void> {
  // What comes after the works belongs to them.
  const found = (await files.list(galleryDirectory())).map(({ name }) => name).filter((name) => clipName.test(name));
  const works = await restore();
  // Without any, the list itself may have been lost.
  if (!works.length) return;
  const used = new Set((await Promise.all(works.map(namesOf))).flat());
  for (const name of found.filter((name) => !used.has(name))) {
    const path = `${galleryDirectory()}/${name}`;
    await files.remove(path).catch((error) => appLogWarning(`${path} was not removed`, error));
  }
}
