import { uniqueTime } from '../../common/unique-time';
import { buildDirectory, galleryDirectory } from '../../data/directories';
import { retried } from '../../net/request';
import { digests } from '../../platform/digests';
import { files, type Path } from '../../platform/files';
import { photoLibrary } from '../../platform/photo-library';
import { readSource } from '../../platform/sources';
import { removePicture } from '../../platform/tiles';
import { convertPhoto } from '../decode-photo';
import { downloadManager } from '../downloads/download-manager';
import { readPictureSize } from '../downloads/read-brought';
import { findImport, pathOfImport, pickerDirectory, rememberImport } from './history';
import type { PickerFile } from './picked-photo';
import type { SamplePhoto } from './samples';

/** What can be tapped in the picker. */
export type PickerItem =
  | { kind: 'asset'; id: string }
  /** Chosen or taken outside the library. */
  | { kind: 'file'; file: File; album?: string }
  /** Picked before: a file of ours. */
  | { kind: 'used'; path: Path }
  | { kind: 'sample'; sample: SamplePhoto }
  /** An address that the template brings with it. */
  | { kind: 'demo'; url: string };

export class PhotoTooSmall extends Error {}
const leastSide = 64;

/** Makes what was tapped a file of ours. Gives nothing when there is no such photo any more. */
export async function toPickerFile(item: PickerItem, signal: AbortSignal): Promise<PickerFile | undefined> {
  switch (item.kind) {
    case 'asset':
      return importAsset(item.id);
    case 'file':
      return importPhoto(`@EXTERN__${uniqueTime()}`, item.file);
    case 'used':
      return reuse(item.path);
    case 'sample':
      return { path: await copySample(item.sample) };
    case 'demo':
      return fetchDemo(item.url, signal);
  }
}

async function importAsset(id: string): Promise<PickerFile | undefined> {
  const known = await findImport((photo) => photo.id === id);
  if (known) {
    await rememberImport(known);
    return { id, path: pathOfImport(known) };
  }
  const file = await photoLibrary.file(id).catch(() => undefined);
  return file && importPhoto(id, file);
}

/** Keeps a photo picked again from being forgotten before others. */
async function reuse(path: Path): Promise<PickerFile | undefined> {
  const known = await findImport((photo) => pathOfImport(photo) === path);
  if (known) await rememberImport(known);
  return known || (await files.exists(path)) ? { path } : undefined;
}

async function importPhoto(id: string, source: Blob): Promise<PickerFile> {
  const { picture: image, jpeg } = await convertPhoto(source);
  if (Math.min(image.width, image.height) < leastSide) {
    image.close();
    throw new PhotoTooSmall();
  }
  const fileName = `import_${uniqueTime()}.jpg`;
  const path = `${pickerDirectory()}/${fileName}`;
  const write = async () => {
    const content = await jpeg;
    const [hash] = await Promise.all([digests.digest('sha256', content), files.write(path, content)]);
    const known = await findImport((photo) => photo.hash === hash);
    await rememberImport({ id, hash, fileName: known?.fileName ?? fileName });
    if (!known) return path;
    // Somebody may still work with the older copy.
    await removePicture(path);
    return pathOfImport(known);
  };
  return { id, path, image, written: write() };
}

/** Puts a picture of the app among the user's files, once. */
async function copySample({ id, image }: SamplePhoto): Promise<Path> {
  const path = `${buildDirectory()}/template_${id}.jpg`;
  if (!(await files.exists(path))) await files.write(path, await readSource(image));
  return path;
}

async function fetchDemo(url: string, signal: AbortSignal): Promise<PickerFile | undefined> {
  const fetch = () => downloadManager.download(url, 'image', galleryDirectory(), { signal });
  const path = await retried(fetch, { attempts: 4, wait: 1000, signal, isFinal: () => false }).catch(() => undefined);
  if (path === undefined) return undefined;
  await readPictureSize(path);
  return { path };
}
