import { appLogWarning } from '../common/logger';
import { galleryDirectory } from '../data/directories';
import { deletePhotoHistoryByAsset, type PhotoHistoryEntry, photoHistoryByAssetIds } from '../data/photo-history';
import { files, type Path } from '../platform/files';
import { type Asset, appAlbumId, photoLibrary } from '../platform/photo-library';
import { pictures } from '../platform/pictures';

/** A photo of the app's album. */
export interface SavedPhoto extends Asset {
  /** The template that made it, where that is known. */
  madeBy?: PhotoHistoryEntry | undefined;
}

/** Two tiles beside each other fill a phone with three dots for each pixel. */
const tileWidth = 560;

/** What the app has saved, newest first; fewer than were asked for at the end. */
export async function loadSavedPhotos(from: number, count = 40): Promise<SavedPhoto[]> {
  const photos = await photoLibrary.assets(appAlbumId, from, count);
  const entries = await photoHistoryByAssetIds(photos.map(({ id }) => id));
  return photos.map((photo) => ({ ...photo, madeBy: entries.find(({ assetId }) => assetId === photo.id) }));
}

const tileOf = (id: string): Path => `${galleryDirectory()}/saved/${id}.jpg`;

/** Makes a copy of a photo that is as large as the tiles of a list. */
export async function makeSavedTile(id: string): Promise<void> {
  const tile = await pictures.decode(await photoLibrary.file(id), { width: tileWidth, ground: 'white' });
  if (!(await pictures.writeJpeg(tile, tileOf(id), 85))) throw new Error(`There is no place for ${tileOf(id)}`);
}

/** Whether a JPEG was written to its end. To open it as a picture would take ten times as long. */
async function isWhole(jpeg: Blob): Promise<boolean> {
  const end = new Uint8Array(await jpeg.slice(-2).arrayBuffer());
  return end[0] === 0xff && end[1] === 0xd9;
}

/** Gives that copy, which is made anew where it is missing or damaged. */
export async function openSavedTile(id: string): Promise<File> {
  const tile = await files.open(tileOf(id)).catch(() => undefined);
  if (tile && (await isWhole(tile))) return tile;
  await makeSavedTile(id);
  return files.open(tileOf(id));
}

/** Takes a photo out of the device's library; false when it wasn't there. */
export async function deleteSavedPhoto(id: string): Promise<boolean> {
  const removed = await photoLibrary.remove([id]);
  if (!removed.length) return false;
  files.remove(tileOf(id)).catch(() => undefined);
  deletePhotoHistoryByAsset(id).catch((error) => appLogWarning('A deleted photo stays in the history', error));
  return true;
}
