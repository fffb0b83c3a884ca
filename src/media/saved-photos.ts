import { type PhotoHistoryEntry, photoHistoryByAssetIds } from '../data/photo-history';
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
