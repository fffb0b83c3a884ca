import { appLogWarning } from '../common/logger';
import { type ReadonlySignal, signal } from '../common/signals';
import { uniqueTime } from '../common/unique-time';
import { files, type Path } from './files';
import { handOut, resultName } from './hand-out';
import { PhotoIndex, type PhotoRow } from './photo-index';
import { pictures } from './pictures';
import { systemPicker } from './system-picker';
import { openTile, removePicture, type TileSheet } from './tiles';

export type LibraryAccess = 'notDetermined' | 'restricted' | 'denied' | 'authorized' | 'limited';

export interface Asset {
  id: string;
  width: number;
  height: number;
}

export interface Album {
  id: string;
  name: string;
  count: number;
  /** The id of its newest photo. */
  cover: string;
}

/** The album that holds every photo. */
export const allPhotosId = '';
/** Where the app's own results lie. */
export const appAlbumId = 'VexaAI';

/** The photos on the device, newest first. */
interface PhotoLibrary {
  /** Asks the user where the system wants that. */
  requestAccess(): Promise<LibraryAccess>;
  /** Lets the user give the app more photos; tells which it has now, and how many of them can't be used. */
  addPhotos(from: 'files' | 'folder'): Promise<{ added: Asset[]; refused: number }>;
  /** Albums that hold anything; the one of all photos comes first. */
  albums(): Promise<Album[]>;
  assets(albumId: string, from: number, count: number): Promise<Asset[]>;
  /** 200 x 200. */
  thumbnail(id: string): Promise<Blob>;
  /** Shows the thumbnails of up to twelve photos; the place of an `undefined` stays empty. */
  showThumbnails(sheet: TileSheet, ids: readonly (string | undefined)[]): void;
  /** In full quality. */
  file(id: string): Promise<File>;
  /** Keeps a photo that didn't come from the library. */
  add(photo: File, album?: string): Promise<Asset>;
  /** Gives the ids of those that were there. */
  remove(ids: readonly string[]): Promise<string[]>;
  /** Removes photos that a killed app has written or forgotten by half. */
  removeLeftovers(): Promise<void>;
  /** Puts a picture into the app's album. */
  saveImage(path: Path): Promise<Asset>;
  saveVideo(path: Path): Promise<void>;
  /** Rises with every change. */
  version: ReadonlySignal<number>;
  /** How many of the photos that the user has added aren't there yet. */
  awaited: ReadonlySignal<number>;
}

/**
 * A browser shows no page the phone's photos. So this is a library of the app's own, with what the user has given it. The
 * system's answer is always the same here; trial pages set another one.
 */
export const systemAnswer: { libraryAccess: LibraryAccess } = { libraryAccess: 'limited' };

const folder = '/data/photos';
const index = new PhotoIndex(`${folder}/index.json`, recoverRows);
const pathOf = (id: string): Path => `${folder}/${id}`;
/** Photos of this run have later ids. */
const openedAt = uniqueTime();
const awaited = signal(0);
const toAsset = ([id, width, height]: PhotoRow): Asset => ({ id, width, height });

/** The ids of all photos that lie there, whether the index knows them or not. */
async function storedIds(): Promise<string[]> {
  const names = (await files.list(folder)).map(({ name }) => name);
  return names.filter((name) => /^\d+$/.test(name)).sort();
}

/** Nobody knows any more what lay in which album. The user must find what was saved, so all count as that. */
async function recoverRows(): Promise<PhotoRow[]> {
  const rows: PhotoRow[] = [];
  for (const id of await storedIds()) {
    try {
      const [{ width, height }, file] = await Promise.all([pictures.size(pathOf(id)), files.open(pathOf(id))]);
      rows.push([id, width, height, appAlbumId, file.size, file.lastModified]);
    } catch (error) {
      appLogWarning(`Photo ${id} can not be read; it is kept aside`, error);
      await files.rename(pathOf(id), `${pathOf(id)}.damaged`);
    }
  }
  return rows;
}

async function albumRows(albumId: string): Promise<readonly PhotoRow[]> {
  const rows = await index.rows();
  return albumId === allPhotosId ? rows : rows.filter(([, , , album]) => album === albumId);
}

/** Finds a photo that is there already. Others may have its size and time, but not what is in the middle of it. */
async function find(photo: File): Promise<PhotoRow | undefined> {
  const middleOf = (file: Blob) => file.slice(file.size / 2, file.size / 2 + 1000).text();
  for (const row of await index.rows()) {
    if (row[4] !== photo.size || row[5] !== photo.lastModified) continue;
    const stored = await files.open(pathOf(row[0])).catch(() => undefined);
    if (stored && (await middleOf(stored)) === (await middleOf(photo))) return row;
  }
  return undefined;
}

/**
 * Copies a photo into the library. One that is there already becomes the newest again, but for those that are said to be
 * newer.
 */
async function put(photo: File, album = '', newer = 0): Promise<Asset> {
  const { size, lastModified } = photo;
  const known = await find(photo);
  if (known) {
    await index.put([known[0], known[1], known[2], album || known[3], size, lastModified], newer);
    return toAsset(known);
  }
  const id = String(uniqueTime());
  try {
    const { width, height } = await pictures.size(photo);
    await files.write(pathOf(id), photo);
    // Made now, so that a damaged photo never gets into the list.
    await openTile(pathOf(id));
    await index.put([id, width, height, album, size, lastModified], newer);
    return { id, width, height };
  } catch (error) {
    await removePicture(pathOf(id));
    throw error;
  }
}

/** The folder in which a chosen file lay. */
const folderOf = (photo: File): string => photo.webkitRelativePath.split('/').at(-2) ?? '';
const isPicture = ({ type }: File): boolean => type.startsWith('image/');

export const photoLibrary: PhotoLibrary = {
  requestAccess: async () => systemAnswer.libraryAccess,

  async addPhotos(from) {
    const chosen = from === 'files' ? await systemPicker.pickImages() : await systemPicker.pickFolder();
    // A folder may hold anything; of chosen files each is meant.
    const photos = from === 'files' ? chosen : chosen.filter(isPicture);
    // Each takes its place behind those before it, so that none moves away under the user's finger.
    photos.sort((a, b) => b.lastModified - a.lastModified);
    const added: Asset[] = [];
    awaited.value += photos.length;
    for (const photo of photos) {
      try {
        added.push(await put(photo, folderOf(photo), added.length));
      } catch (error) {
        appLogWarning(`${photo.name} did not get into the library`, error);
      } finally {
        awaited.value--;
      }
    }
    return { added, refused: photos.length - added.length };
  },

  async albums() {
    const albums = new Map<string, Album>();
    const note = (id: string, cover: string) => {
      const known = albums.get(id);
      if (known) known.count++;
      else albums.set(id, { id, name: id, count: 1, cover });
    };
    for (const [id, , , album] of (await index.rows()).toReversed()) {
      note(allPhotosId, id);
      if (album) note(album, id);
    }
    return [...albums.values()];
  },

  async assets(albumId, from, count) {
    const rows = await albumRows(albumId);
    const end = Math.max(0, rows.length - from);
    return rows
      .slice(Math.max(0, end - count), end)
      .reverse()
      .map(toAsset);
  },

  thumbnail: (id) => openTile(pathOf(id)),
  showThumbnails: (sheet, ids) => sheet.show(ids.map((id) => id && pathOf(id))),
  file: (id) => files.open(pathOf(id)),

  add: (photo, album) => put(photo, album),

  async remove(ids) {
    const known = (await index.rows()).map(([id]) => id).filter((id) => ids.includes(id));
    await index.remove(known);
    await Promise.all(known.map((id) => removePicture(pathOf(id))));
    return known;
  },

  async removeLeftovers() {
    const before = (await storedIds()).filter((id) => Number(id) < openedAt);
    const known = new Set((await index.rows()).map(([id]) => id));
    for (const id of before) if (!known.has(id)) await removePicture(pathOf(id));
  },

  async saveImage(path) {
    const picture = await files.open(path);
    // Nobody has to wait for the copy in our own album.
    handOut(picture, resultName(path));
    return photoLibrary.add(picture, appAlbumId);
  },

  async saveVideo(path) {
    handOut(await files.open(path), resultName(path));
  },

  version: index.version,
  awaited,
};
