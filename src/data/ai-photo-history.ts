import { AppEvent, fireAppEvent } from '../common/event-bus';
import type { Row } from '../platform/database';
import { openAppDatabase } from './app-database';

/** The portrait batches, as rows, newest first. */
export async function listAiPhotoHistory(): Promise<Row[]> {
  const db = await openAppDatabase();
  return db.select('SELECT * FROM ai_photo_render_history ORDER BY _id DESC');
}

/** Replaces the batch with the row's `_id`, or adds a new one. Gives its id. */
export async function saveAiPhotoHistory({ _id, ...row }: Row): Promise<number> {
  const db = await openAppDatabase();
  const columns = Object.keys(row);
  const values = Object.values(row);
  const changes = columns.map((column) => `${column} = ?`);
  const changed =
    _id && (await db.change(`UPDATE ai_photo_render_history SET ${changes} WHERE _id = ?`, [...values, _id]));
  if (changed) return Number(_id);
  return db.insert(`INSERT INTO ai_photo_render_history (${columns}) VALUES (${columns.map(() => '?')})`, values);
}

export async function removeAiPhotoHistory({ _id }: Row): Promise<void> {
  const db = await openAppDatabase();
  await db.change('DELETE FROM ai_photo_render_history WHERE _id = ?', [_id]);
}

/** The user has looked at a batch for the first time. */
export class AiPhotoBatchRead extends AppEvent {}

export async function markAiPhotoBatchRead({ _id, is_unread }: Row): Promise<void> {
  if (!is_unread) return;
  const db = await openAppDatabase();
  await db.change('UPDATE ai_photo_render_history SET is_unread = 0 WHERE _id = ?', [_id]);
  fireAppEvent(new AiPhotoBatchRead());
}
