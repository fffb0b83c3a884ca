import { beforeAll, expect, test } from 'vitest';
import { plainPicture } from '../../tests/picture';
import { initAppDirectories } from '../data/directories';
import { makeDrawModel } from '../data/draw-model';
import { photoHistoryByAssetIds } from '../data/photo-history';
import { files } from '../platform/files';
import { photoLibrary } from '../platform/photo-library';
import { pictures } from '../platform/pictures';
import { deleteSavedPhoto, loadSavedPhotos, openSavedTile } from './saved-photos';
import { saveDrawnPicture, saveImageToGallery } from './saving';

beforeAll(initAppDirectories);

const picture = (more: number) => plainPicture(80, 80 + more, 'black', 'image/jpeg');

test('what was saved comes newest first, in parts, and tells which template made it', async () => {
  await photoLibrary.add(new File([await picture(0)], 'other.jpg'), 'Holiday');
  for (const shade of [1, 2, 3]) {
    const path = `/cache/result${shade}.jpg`;
    await files.write(path, await picture(shade));
    const spring = makeDrawModel({ id: 7, name: 'Spring' });
    // A double tap is one save.
    const saves = shade === 2 ? [saveDrawnPicture(path, spring), saveDrawnPicture(path, spring)] : [];
    if (saves.length) expect(await Promise.all(saves)).toEqual([true, true]);
    else expect(await saveImageToGallery(path)).toBeDefined();
  }
  const [newest, drawn] = await loadSavedPhotos(0, 2);
  expect([newest, drawn]).toEqual([
    { id: expect.any(String), width: 80, height: 83 },
    {
      id: expect.any(String),
      width: 80,
      height: 82,
      madeBy: expect.objectContaining({ modelId: 7, modelName: 'Spring' }),
    },
  ]);
  expect(await loadSavedPhotos(2, 2)).toMatchObject([{ height: 81 }]);
  expect(await saveDrawnPicture('/cache/absent.jpg', makeDrawModel({}))).toBe(false);

  const { id } = drawn as { id: string };
  expect(await pictures.size(await openSavedTile(id))).toEqual({ width: 80, height: 82 });
  await files.write(`/data/.gallery/saved/${id}.jpg`, 'damaged');
  expect(await pictures.size(await openSavedTile(id)), 'a damaged copy is made anew').toEqual({
    width: 80,
    height: 82,
  });
  expect([await deleteSavedPhoto(id), await deleteSavedPhoto(id)]).toEqual([true, false]);
  expect(await loadSavedPhotos(0)).toMatchObject([{ height: 83 }, { height: 81 }]);
  await expect.poll(() => photoHistoryByAssetIds([id])).toEqual([]);
  await expect(openSavedTile(id)).rejects.toThrow();
});
