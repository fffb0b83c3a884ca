import { appLogWarning } from '../../common/logger';
import { imagesDirectory } from '../../data/directories';
import { files, type Path } from '../../platform/files';
import { videoWorks } from '../works';

/** What the names of all files begin with that clips are made from. */
const prefixes = {
  reference: 't2v_splicing_',
  photo: 'ii2v_splicing_',
  cover: 'ii2v_snapshot_',
  clip: 'v_',
} as const;

/** Works name these files after a restart, so they lie where works keep theirs. */
export const inputPath = (kind: keyof typeof prefixes, stamp: number, type = 'jpg'): Path =>
  `${imagesDirectory()}/${prefixes[kind]}${stamp}.${type}`;

const usedFiles = () =>
  new Set(videoWorks.list.peek().flatMap(({ item }) => [item.peek().originPath, item.peek().coverPath]));

/** Removes what the user doesn't need any more, but for files of works. */
export async function dropInputs(paths: readonly Path[]): Promise<void> {
  const used = usedFiles();
  for (const path of new Set(paths)) {
    if (used.has(path) || !path.startsWith(`${imagesDirectory()}/`)) continue;
    await files.remove(path).catch((error) => appLogWarning(`${path} was not removed`, error));
  }
}

/** Removes files of clips that were never sent, but for one; a killed app leaves them. */
export async function removeLostInputs(kept: Path | undefined): Promise<void> {
  await videoWorks.restore();
  const known = Object.values(prefixes);
  const names = (await files.list(imagesDirectory())).map(({ name }) => name);
  const lost = names.filter((name) => known.some((prefix) => name.startsWith(prefix)));
  await dropInputs(lost.map((name) => `${imagesDirectory()}/${name}`).filter((path) => path !== kept));
}
