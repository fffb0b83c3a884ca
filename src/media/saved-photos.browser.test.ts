import { expect, test } from 'vitest';
import { insertPhotoHistoryRow, photoHistoryByAssetIds } from '../data/photo-history';
import { files } from '../platform/files';
import { photoLibrary } from '../platform/photo-library';
import { deleteSavedPhoto, loadSavedPhotos } from './saved-photos';
import { saveImageToGallery } from './saving';

async function picture(shade: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(80, 80 + shade);
  canvas.getContext('2d')?.fillRect(0, 0, 80, 80);
  return canvas.convertToBlob({ type: 'image/jpeg' });
}

test('what was saved comes newest first, in parts, and tells which template made it', async () => {
  await photoLibrary.add(new File([await picture(0)], 'other.jpg'), 'Holiday');
  const ids: (string | undefined)[] = [];
  for (const shade of [1, 2, 3]) {
    await files.write('/cache/result.jpg', await picture(shade));
    ids.unshift(await saveImageToGallery('/cache/result.jpg'));
  }
  const spring = { modelId: 7, modelName: 'Spring', createdAt: '', modelPosition: '' };
  await insertPhotoHistoryRow({ assetId: ids[1] ?? '', ...spring });
  expect(await loadSavedPhotos(0, 2)).toEqual([
    { id: ids[0], width: 80, height: 83 },
    { id: ids[1], width: 80, height: 82, madeBy: expect.objectContaining(spring) },
  ]);
  expect(await loadSavedPhotos(2, 2)).toMatchObject([{ id: ids[2] }]);
  expect(await saveImageToGallery('/cache/absent.jpg')).toBeUndefined();

  expect(await deleteSavedPhoto(ids[1] ?? '')).toBe(true);
  expect(await deleteSavedPhoto(ids[1] ?? '')).toBe(false);
  expect(await loadSavedPhotos(0)).toMatchObject([{ id: ids[0] }, { id: ids[2] }]);
  await expect.poll(() => photoHistoryByAssetIds([ids[1] ?? ''])).toEqual([]);
});
