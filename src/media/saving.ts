import { appLogError } from '../common/logger';
import type { Path } from '../platform/files';
import { photoLibrary } from '../platform/photo-library';

/** Puts a picture into the app's album. Gives its id there, or nothing when it could not be saved. */
export async function saveImageToGallery(path: Path): Promise<string | undefined> {
  try {
    return (await photoLibrary.saveImage(path)).id;
  } catch (error) {
    appLogError(`${path} could not be saved`, error);
    return undefined;
  }
}

/** Gives false when the clip could not be saved. */
export async function saveVideoToGallery(path: Path): Promise<boolean> {
  try {
    await photoLibrary.saveVideo(path);
    return true;
  } catch (error) {
    appLogError(`${path} could not be saved`, error);
    return false;
  }
}
