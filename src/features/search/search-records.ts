import { type Infer, int, record, required, text } from '../../common/record';
import { openAppDatabase } from '../../data/app-database';

const searchRecord = record({
  id: required('_id', int),
  keyword: required('keyword', text),
  createdAt: required('create_at', text),
  timestamp: required('timestamp', int),
});
/** A search that analytics doesn't know of yet. */
export type SearchRecord = Infer<typeof searchRecord>;

export async function insertSearchRecord(keyword: string): Promise<void> {
  const db = await openAppDatabase();
  await db.change('INSERT INTO search_record (timestamp, keyword) VALUES (?, ?)', [Date.now(), keyword]);
}

export async function querySearchRecords(): Promise<SearchRecord[]> {
  const db = await openAppDatabase();
  return (await db.select('SELECT * FROM search_record ORDER BY _id')).map(searchRecord.read);
}

export async function deleteSearchRecord(id: number): Promise<void> {
  const db = await openAppDatabase();
  await db.change('DELETE FROM search_record WHERE _id = ?', [id]);
}
