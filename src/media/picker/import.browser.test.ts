import { beforeAll, beforeEach, expect, test } from 'vitest';
import { backend } from '../../../tests/backend';
import { plainPicture } from '../../../tests/picture';
import { initAppDirectories } from '../../data/directories';
import { files } from '../../platform/files';
import { photoLibrary } from '../../platform/photo-library';
import { pictures } from '../../platform/pictures';
import { forgetImport, pickerDirectory } from './history';
import { PhotoTooSmall, type PickerItem, toPickerFile } from './import';

beforeAll(initAppDirectories);
beforeEach(async () => {
  for (const { name } of await files.list(pickerDirectory())) {
    await files.remove(`${pickerDirectory()}/${name}`, { recursive: true });
  }
});

let shade = 0;
/** A photo like no other. */
async function photo(width = 640, height = 480): Promise<File> {
  const picture = await plainPicture(width, height, `hsl(${shade++ * 23} 70% 50%)`, 'image/jpeg');
  return new File([picture], 'photo.jpg', { lastModified: shade });
}

const pick = async (item: PickerItem) => {
  const file = await toPickerFile(item, new AbortController().signal);
  const path = await file?.written;
  file?.image?.close();
  return file && { ...file, path: path ?? file.path };
};
const copies = async () => (await files.list(pickerDirectory())).filter(({ name }) => name.startsWith('import_'));

test('a photo of the library is copied once, at most 4000 pixels wide', async () => {
  const { id } = await photoLibrary.add(await photo(6000, 4000));
  const first = await pick({ kind: 'asset', id });
  expect(await pictures.size(first?.path ?? '')).toEqual({ width: 4000, height: 2667 });
  const again = await pick({ kind: 'asset', id });
  expect(again).toMatchObject({ id, path: first?.path });
  expect(again?.image).toBeUndefined();

  await files.remove(first?.path ?? '');
  expect((await pick({ kind: 'asset', id }))?.image).toBeDefined();
  expect(await copies()).toHaveLength(1);
});

test('the eight photos picked last are kept, each once', async () => {
  const [first, second] = [await photo(), await photo()];
  const oldest = await pick({ kind: 'file', file: first });
  const used = await pick({ kind: 'file', file: second });
  for (let count = 0; count < 6; count++) await pick({ kind: 'file', file: await photo() });
  // The same photo, chosen anew, keeps its first copy, which may be in use.
  const newest = await pick({ kind: 'file', file: first });
  expect(newest?.path).toBe(oldest?.path);
  expect(await copies()).toHaveLength(8);
  await pick({ kind: 'used', path: used?.path ?? '' });
  for (let count = 0; count < 6; count++) await pick({ kind: 'file', file: await photo() });
  await expect.poll(copies).toHaveLength(8);
  expect(await files.exists(used?.path ?? '')).toBe(true);
  expect(await files.exists(newest?.path ?? '')).toBe(true);

  await forgetImport(used?.id ?? '');
  await expect.poll(() => files.exists(used?.path ?? '')).toBe(false);
  expect(await pick({ kind: 'used', path: used?.path ?? '' })).toBeUndefined();
});

test('a photo that is too narrow for anything is refused before it is copied', async () => {
  await expect(pick({ kind: 'file', file: await photo(6000, 80) })).rejects.toThrow(PhotoTooSmall);
  await expect(pick({ kind: 'file', file: new File(['text'], 'photo.jpg') })).rejects.toThrow();
  expect(await copies()).toEqual([]);
});

test('what the network gives in the place of a photo is not kept', async () => {
  await backend.reset();
  const path = '/config/stickers';
  const url = `${location.origin}${path}?${crypto.randomUUID()}`;
  for (let attempt = 0; attempt < 2; attempt++) await expect(pick({ kind: 'demo', url })).rejects.toThrow();
  expect(await backend.requests(path)).toHaveLength(2);
});
