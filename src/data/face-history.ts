import { once } from '../common/once';
import { type Infer, int, optional, record, required, text } from '../common/record';
import { files, type Path } from '../platform/files';
import { readSource } from '../platform/sources';
import { openAppDatabase } from './app-database';
import { temporaryDirectory } from './directories';

const face = record({
  id: required('_id', int),
  /** The key of the uploaded file. */
  ossKey: optional('oss_key', text),
  localPath: required('local_path', text),
  /** Set for a face that comes with the app. */
  asset: optional('asset', text),
  usedAt: required('used_at', text),
});
/** A face that the user may draw with again. */
export type FaceHistoryEntry = Infer<typeof face>;

/** The one used last comes first, those that come with the app last. */
export async function listFaceHistory(): Promise<FaceHistoryEntry[]> {
  const db = await openAppDatabase();
  return (await db.select('SELECT * FROM face_history ORDER BY used_at DESC, _id DESC')).map(face.read);
}

/** Adds a face, or moves a known one to the front. Gives its id. */
export async function upsertFaceHistory(localPath: string, asset?: string): Promise<number> {
  const db = await openAppDatabase();
  const [row] = await db.select(
    `INSERT INTO face_history (local_path, asset, used_at)
     VALUES (?1, ?2, iif(?2 IS NULL, datetime('now', 'localtime'), '2000-01-01 00:00:00'))
     ON CONFLICT (local_path) DO UPDATE SET used_at = iif(asset IS NULL, datetime('now', 'localtime'), used_at)
     RETURNING _id`,
    [localPath, asset ?? null],
  );
  return Number(row?._id);
}

export async function moveFace(id: number, localPath: string): Promise<void> {
  const db = await openAppDatabase();
  await db.change('UPDATE face_history SET local_path = ? WHERE _id = ?', [localPath, id]);
}

export async function deleteFaceHistoryRow(id: number): Promise<boolean> {
  const db = await openAppDatabase();
  return (await db.change('DELETE FROM face_history WHERE _id = ?', [id])) > 0;
}

const demoFace = 'img_diy_lab_face_demo.png';

/** A face to try things out with, as a file. */
export const demoFacePath = once(async (): Promise<Path> => {
  const path: Path = `${temporaryDirectory()}/${demoFace}`;
  if (!(await files.exists(path))) await files.write(path, await readSource(`assets/images/${demoFace}`));
  return path;
});
