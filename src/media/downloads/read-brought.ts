import { files, type Path } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import type { Size } from '../../platform/window';

/** Reads a file that was brought. One that arrived damaged isn't kept, so that the next try fetches it anew. */
export async function readBrought<T>(path: Path, read: (path: Path) => Promise<T>): Promise<T> {
  try {
    return await read(path);
  } catch (error) {
    await files.remove(path).catch(() => undefined);
    throw error;
  }
}

/** The size of a picture that was brought, if it is whole: half of one has a size, too. */
export const readPictureSize = (path: Path): Promise<Size> =>
  readBrought(path, async () => {
    const [size, small] = await Promise.all([pictures.size(path), pictures.decode(path, { maxSide: 16 })]);
    small.close();
    return size;
  });
