import { type Infer, int, optional, record, required, text } from '../common/record';
import { openAppDatabase } from './app-database';

const photo = record({
  id: required('_id', int),
  /** The photo's id in the device's library. */
  assetId: required('asset_id', text),
  modelId: optional('model_id', int),
  modelName: optional('model_name', text),
  createdAt: optional('create_at', text),
  modelPosition: optional('model_position', text),
});
/** Which template made a photo that the app has saved to the device's library. */
export type PhotoHistoryEntry = Infer<typeof photo>;

export async function photoHistoryByAssetIds(assetIds: readonly string[]): Promise<PhotoHistoryEntry[]> {
  const db = await openAppDatabase();
  const places = assetIds.map(() => '?').join();
  return (await db.select(`SELECT * FROM photo_history WHERE asset_id IN (${places})`, [...assetIds])).map(photo.read);
}

/** Gives the new row's id, or 0 when the photo has a row already. */
export async function insertPhotoHistoryRow(entry: Omit<PhotoHistoryEntry, 'id'>): Promise<number> {
  const db = await openAppDatabase();
  const [row] = await db.select(
    `INSERT INTO photo_history (asset_id, model_id, model_name, create_at, model_position) VALUES (?, ?, ?, ?, ?)
     ON CONFLICT (asset_id) DO NOTHING RETURNING _id`,
    [entry.assetId, entry.modelId, entry.modelName, entry.createdAt, entry.modelPosition],
  );
  return Number(row?._id ?? 0);
}

export async function deletePhotoHistoryByAsset(assetId: string): Promise<boolean> {
  const db = await openAppDatabase();
  return (await db.change('DELETE FROM photo_history WHERE asset_id = ?', [assetId])) > 0;
}
