import { appLogError, appLogWarning } from '../common/logger';
import type { DrawModel } from '../data/draw-model';
import { featureAreaOf } from '../data/feature-area';
import { insertPhotoHistoryRow } from '../data/photo-history';
import { reportSavedImages } from '../net/api/drawing';
import type { Path } from '../platform/files';
import { photoLibrary } from '../platform/photo-library';
import { makeSavedTile } from './saved-photos';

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

const saves = new Map<Path, Promise<boolean>>();

/**
 * Puts a drawn picture into the app's album, with the template that made it. Gives false when that has failed. Whoever asks
 * again meanwhile gets the same answer.
 */
export function saveDrawnPicture(path: Path, template: DrawModel): Promise<boolean> {
  const save = saves.get(path) ?? putDrawnPicture(path, template).finally(() => saves.delete(path));
  saves.set(path, save);
  return save;
}

/** Ends when no save reads the picture any more, so that it may be removed. */
export const untilSaved = async (path: Path): Promise<unknown> => saves.get(path);

async function putDrawnPicture(path: Path, template: DrawModel): Promise<boolean> {
  const assetId = await saveImageToGallery(path);
  if (assetId === undefined) return false;
  const { id: modelId, name: modelName } = template;
  const origin = { modelId, modelName, modelPosition: featureAreaOf(template), createdAt: dayFormat.format() };
  await insertPhotoHistoryRow({ assetId, ...origin }).catch((error) =>
    appLogWarning('Nobody will know what has made a saved picture', error),
  );
  makeSavedTile(assetId).catch((error) => appLogWarning(`The saved picture ${assetId} has no small copy`, error));
  return true;
}

/** Tells the backend which pictures of a draw lie in the gallery, by their places. Nobody has to wait for that. */
export function reportSaved(drawId: string, places: readonly number[]): void {
  const flags = Array.from({ length: Math.max(4, ...places.map((place) => place + 1)) }, (_, place) =>
    places.includes(place) ? '1' : '0',
  );
  reportSavedImages(drawId, flags.join('')).catch((error) => appLogWarning('A saved picture was not reported', error));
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
