import { appLogWarning } from '../common/logger';
import { type Infer, int, record, required, text } from '../common/record';
import { openAppDatabase } from './app-database';

const usedPhoto = record({ id: required('_id', int), path: required('path', text), usedAt: required('used_at', text) });
/** A photo that the user has picked before. */
export type UsedPhoto = Infer<typeof usedPhoto>;

/** Newest first. All but the ten newest are forgotten afterwards. */
export async function listUsedPhotos(): Promise<UsedPhoto[]> {
  const db = await openAppDatabase();
  const rows = await db.select('SELECT * FROM used_photo_history ORDER BY used_at DESC, _id DESC');
  const old = rows.slice(10).map(({ _id }) => ({ sql: 'DELETE FROM used_photo_history WHERE _id = ?', args: [_id] }));
  db.batch(old).catch((error) => appLogWarning('Old photos could not be forgotten', error));
  return rows.map(usedPhoto.read);
}

/** Puts a photo at the front of the list. Gives its id. */
export async function recordUsedPhoto(path: string): Promise<number> {
  const db = await openAppDatabase();
  const [row] = await db.select(
    `INSERT INTO used_photo_history (path) VALUES (?)
     ON CONFLICT (path) DO UPDATE SET used_at = datetime('now', 'localtime') RETURNING _id`,
    [path],
  );
  return Number(row?._id);
}

export async function deleteUsedPhoto(id: number): Promise<boolean> {
  const db = await openAppDatabase();
  return (await db.change('DELETE FROM used_photo_history WHERE _id = ?', [id])) > 0;
}
