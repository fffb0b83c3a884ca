import { imagesDirectory } from '../../data/directories';
import { files } from '../../platform/files';
import { videoWorks } from '../works';
import { unsentDraft } from './create/clip-draft';

/** What the names of reference pictures begin with. */
export const referencePrefix = 't2v_splicing_';

/** Removes pictures for clips that were never sent; a killed app leaves them. */
export async function removeLostPictures(): Promise<void> {
  await videoWorks.restore();
  const works = videoWorks.list.peek().map(({ item }) => item.peek());
  const used = new Set([
    ...works.flatMap(({ originPath, coverPath }) => [originPath, coverPath]),
    unsentDraft.picture.peek(),
  ]);
  for (const { name } of await files.list(imagesDirectory())) {
    const path = `${imagesDirectory()}/${name}`;
    if (name.startsWith(referencePrefix) && !used.has(path)) await files.remove(path);
  }
}
