import { appLogWarning } from '../../common/logger';
import { imagesDirectory } from '../../data/directories';
import { files, type Path } from '../../platform/files';

/** Removes faces that were cut out of the user's photos. Never fails. */
export async function removeFaces(faces: readonly Path[]): Promise<void> {
  for (const path of faces) {
    await files.remove(path).catch((error) => appLogWarning(`${path} was not removed`, error));
  }
}

/** Removes those that earlier runs have left, but for the covers that are still shown. */
export async function removeLostFaces(shown: readonly Path[]): Promise<void> {
  const found = await files.list(imagesDirectory());
  const faces = found.filter(({ name }) => name.startsWith('o_')).map(({ name }) => `${imagesDirectory()}/${name}`);
  await removeFaces(faces.filter((path) => !shown.includes(path)));
}
