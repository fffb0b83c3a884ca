import { appLogWarning } from '../common/logger';
import { deletePhotoHistoryByAsset, type PhotoHistoryEntry, photoHistoryByAssetIds } from '../data/photo-history';
import { type Asset, appAlbumId, photoLibrary } from '../platform/photo-library';

/** A photo of the app's album. */
export interface SavedPhoto extends Asset {
  /** The template that made it, where that is known. */
  madeBy?: PhotoHistoryEntry | undefined;
}

/** What the app has saved, newest first; fewer than were asked for at the end. */
export async function loadSavedPhotos(from: number, count = 40): Promise<SavedPhoto[]> {
  const photos = await photoLibrary.assets(appAlbumId, from, count);
  const entries = await photoHistoryByAssetIds(photos.map(({ id }) => id));
  return photos.map((photo) => ({ ...photo, madeBy: entries.find(({ assetId }) => assetId === photo.id) }));
}

/** Takes a photo out of the device's library; false when it wasn't there. */
export async function deleteSavedPhoto(id: string): Promise<boolean> {
  const removed = await photoLibrary.remove([id]);
  if (!removed.length) return false;
  deletePhotoHistoryByAsset(id).catch((error) => appLogWarning('A deleted photo stays in the history', error));
  return true;
}
