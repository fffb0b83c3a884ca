import { day } from '../../common/days';
import { appLogError } from '../../common/logger';
import { once } from '../../common/once';
import { bool, type Infer, int, json, listOf, optional, record, required, text } from '../../common/record';
import { uniqueTime } from '../../common/unique-time';
import { pickerCacheStore } from '../../data/app-storage';
import { temporaryDirectory } from '../../data/directories';
import { lruCache } from '../../data/lru-cache';
import { files, type Path } from '../../platform/files';
import { removePicture } from '../../platform/tiles';

const photo = record({ id: required('i', text), fileName: required('f', text), hash: optional('h', text, '') });
/** A photo that was imported, with the name and the SHA-256 of our copy. */
type ImportedPhoto = Infer<typeof photo>;

const facePhotos = lruCache(record({ v: optional('v', int, 1), f: optional('f', bool) }));
const history = record({
  version: optional('v', int, 1),
  items: optional('e', listOf(photo), []),
  // Only kept, for whoever wrote them.
  bestPhotos: optional('bp', json, {}),
  facePhotos: optional('fp', facePhotos, facePhotos.read({})),
});

const storeKey = 'picker_image_history';
const capacity = 8;

const load = once(async () => {
  const known = (await pickerCacheStore.read(storeKey, history)) ?? history.read({});
  void removeOldFiles(known.items.map(({ fileName }) => fileName));
  return known;
});

/** The picker goes on without its memory, so a disk that is full is only noted. */
async function save(): Promise<void> {
  await pickerCacheStore
    .write(storeKey, history, await load())
    .catch((error) => appLogError('The imported photos could not be noted', error));
}

/** Where the copies lie. */
export const pickerDirectory = (): Path => `${temporaryDirectory()}/.picker`;

const datedName = /^(?:cache|import)_(\d+)\.jpg$/;
/** For a photo that was cut or scaled for its feature. */
export const newFittedPath = (): Path => `${pickerDirectory()}/cache_${uniqueTime()}.jpg`;

/** Nothing else would ever remove photos that were fitted, or imported by an app that was killed: no browser clears our files. */
async function removeOldFiles(used: readonly string[]): Promise<void> {
  for (const { name } of await files.list(pickerDirectory())) {
    const [, madeAt] = datedName.exec(name) ?? [];
    if (madeAt && !used.includes(name) && Date.now() - Number(madeAt) > 30 * day)
      await removePicture(`${pickerDirectory()}/${name}`);
  }
}
export const pathOfImport = ({ fileName }: ImportedPhoto): Path => `${pickerDirectory()}/${fileName}`;

/** Gives a photo that was imported before, and forgets it when our copy is gone. */
export async function findImport(wanted: (photo: ImportedPhoto) => boolean): Promise<ImportedPhoto | undefined> {
  const found = (await load()).items.find(wanted);
  if (!found || (await files.exists(pathOfImport(found)))) return found;
  await forgetImport(found.id);
  return undefined;
}

/** Puts a photo first, in the place of what was noted of it before. The copies of those that no longer fit are removed. */
export async function rememberImport(photo: ImportedPhoto): Promise<void> {
  const known = await load();
  const isSame = ({ id, hash }: ImportedPhoto) => id === photo.id || hash === photo.hash;
  const others = known.items.filter((item) => !isSame(item));
  const gone = [...known.items.filter(isSame), ...others.splice(capacity - 1)];
  known.items = [photo, ...others];
  for (const item of gone) if (item.fileName !== photo.fileName) void removePicture(pathOfImport(item));
  await save();
}

export async function forgetImport(id: string): Promise<void> {
  const known = await load();
  const gone = known.items.find((item) => item.id === id);
  if (!gone) return;
  known.items = known.items.filter((item) => item !== gone);
  void removePicture(pathOfImport(gone));
  await save();
}
