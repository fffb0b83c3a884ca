import { appLogError, appLogWarning } from '../common/logger';
import type { DrawModel } from '../data/draw-model';
import { featureAreaOf } from '../data/feature-area';
import { insertPhotoHistoryRow } from '../data/photo-history';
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

const dayFormat = new Intl.DateTimeFormat('en-US', { year: 'numeric', month: 'short', day: '2-digit' });

/** Puts a drawn picture into the app's album, with the template that made it. Gives false when that has failed. */
export async function saveDrawnPicture(path: Path, template: DrawModel): Promise<boolean> {
  const assetId = await saveImageToGallery(path);
  if (assetId === undefined) return false;
  const { id: modelId, name: modelName } = template;
  const origin = { modelId, modelName, modelPosition: featureAreaOf(template), createdAt: dayFormat.format() };
  await insertPhotoHistoryRow({ assetId, ...origin }).catch((error) =>
    appLogWarning('Nobody will know what has made a saved picture', error),
  );
  return true;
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
