import { beforeEach, expect, test } from 'vitest';
import { onAppEvent } from '../common/event-bus';
import { files } from '../platform/files';
import { AiPhotoBatchRead, listAiPhotoHistory, markAiPhotoBatchRead, saveAiPhotoHistory } from './ai-photo-history';
import { openAppDatabase } from './app-database';
import { initAppDirectories } from './directories';
import { makeDrawModel } from './draw-model';
import { deleteFaceHistoryRow, demoFacePath, listFaceHistory, upsertFaceHistory } from './face-history';
import { listFavorites, setFavorite, touchFavorite } from './favorites';
import { deletePhotoHistoryByAsset, insertPhotoHistoryRow, photoHistoryByAssetIds } from './photo-history';
import { deleteUsedPhoto, listUsedPhotos, recordUsedPhoto } from './used-photos';

const tables = ['used_photo_history', 'face_history', 'photo_history', 'favorite', 'ai_photo_render_history'];

beforeEach(async () => {
  const db = await openAppDatabase();
  await db.batch(tables.map((table) => ({ sql: `DELETE FROM ${table}` })));
});

/** As if everything in a table had happened a day ago. */
async function letDayPass(table: string): Promise<void> {
  await (await openAppDatabase()).change(`UPDATE ${table} SET used_at = datetime(used_at, '-1 day')`);
}

test('the list of used photos keeps the ten newest, a photo used again among them', async () => {
  const ids: number[] = [];
  for (let index = 0; index < 12; index++) ids.push(await recordUsedPhoto(`${index}.jpg`));
  await letDayPass('used_photo_history');
  expect(await recordUsedPhoto('0.jpg')).toBe(ids[0]);
  expect(await listUsedPhotos()).toHaveLength(12);
  const kept = await listUsedPhotos();
  expect(kept.map(({ path }) => path)).toEqual(
    ['0', '11', '10', '9', '8', '7', '6', '5', '4', '3'].map((n) => `${n}.jpg`),
  );
  expect(await deleteUsedPhoto(ids[0] ?? 0)).toBe(true);
  expect(await deleteUsedPhoto(ids[0] ?? 0)).toBe(false);
});

test('a face used again comes first, one that belongs to the app stays last', async () => {
  const own = await upsertFaceHistory('own.jpg');
  await upsertFaceHistory('demo.png', 'assets/demo.png');
  await upsertFaceHistory('new.jpg');
  await letDayPass('face_history');
  await upsertFaceHistory('demo.png');
  expect(await upsertFaceHistory('own.jpg')).toBe(own);
  expect((await listFaceHistory()).map(({ localPath }) => localPath)).toEqual(['own.jpg', 'new.jpg', 'demo.png']);
  expect(await deleteFaceHistoryRow(own)).toBe(true);
});

test('the face to try things out with is copied once', async () => {
  await initAppDirectories();
  const path = await demoFacePath();
  expect((await files.open(path)).size).toBeGreaterThan(1000);
  expect(await demoFacePath()).toBe(path);
});

test('finds the template of saved photos', async () => {
  const made = { modelId: 7, modelName: 'Anime', createdAt: 'Jan 01, 2026', modelPosition: undefined };
  expect(await insertPhotoHistoryRow({ assetId: 'a', ...made })).toBeGreaterThan(0);
  expect(await insertPhotoHistoryRow({ assetId: 'a', ...made })).toBe(0);
  await insertPhotoHistoryRow({ assetId: 'b', ...made });
  expect(await photoHistoryByAssetIds(['a', "x'", 'y'])).toMatchObject([{ assetId: 'a', ...made }]);
  expect(await photoHistoryByAssetIds([])).toEqual([]);
  expect(await deletePhotoHistoryByAsset('a')).toBe(true);
});

test('favourites keep what draws them; a used one comes first, others are not touched', async () => {
  const [plain, rich] = [
    makeDrawModel({ id: 1, name: 'Plain' }),
    makeDrawModel({
      id: 2,
      name: 'Rich',
      ratio: 0.75,
      isLive: true,
      isFixedSize: true,
      supportSizes: [{ width: 3, height: 4 }],
      generateCount: 4,
      compositeUrl: 'https://a.b/c.jpg',
    }),
  ];
  await setFavorite(rich, true, 500);
  await setFavorite(plain, true, 700);
  await touchFavorite(2, 1000);
  await touchFavorite(3);
  expect(await listFavorites()).toEqual([rich, plain]);
  await setFavorite(rich, false);
  expect(await listFavorites()).toEqual([plain]);
});

test('a portrait batch is saved once and changed afterwards', async () => {
  const row = { profile_ids: '["a"]', model_ids: '[1]', photo_count: 1 };
  const id = await saveAiPhotoHistory({ _id: 0, ...row });
  expect(await saveAiPhotoHistory({ _id: id, ...row, photo_count: 2 })).toBe(id);
  expect(await listAiPhotoHistory()).toMatchObject([{ _id: id, photo_count: 2, is_unread: 1 }]);

  let told = 0;
  const off = onAppEvent(AiPhotoBatchRead, () => told++);
  for (let look = 0; look < 2; look++) {
    for (const batch of await listAiPhotoHistory()) await markAiPhotoBatchRead(batch);
  }
  expect(await listAiPhotoHistory()).toMatchObject([{ is_unread: 0 }]);
  expect(told).toBe(1);
  off();
});
