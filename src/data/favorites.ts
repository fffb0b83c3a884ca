import type { Row } from '../platform/database';
import { openAppDatabase } from './app-database';

/** The templates that the user likes, as rows; the one used last comes first. */
export async function listFavorites(): Promise<Row[]> {
  const db = await openAppDatabase();
  return db.select('SELECT * FROM favorite ORDER BY used_at DESC');
}

export async function favoritesByContentType(contentType: number): Promise<Row[]> {
  const db = await openAppDatabase();
  return db.select('SELECT * FROM favorite WHERE content_type = ?', [contentType]);
}

export async function favoriteByModelId(modelId: number): Promise<Row | undefined> {
  const db = await openAppDatabase();
  return (await db.select('SELECT * FROM favorite WHERE model_id = ?', [modelId]))[0];
}

/** Notes that a template was used; does nothing when the user doesn't like it. */
export async function touchFavorite(modelId: number, now = Date.now()): Promise<void> {
  const db = await openAppDatabase();
  await db.change('UPDATE favorite SET used_at = ? WHERE model_id = ?', [now, modelId]);
}
