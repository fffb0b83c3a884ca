// Runs in the page that is killed.
import { json } from '../../src/common/record.ts';
import { openAppDatabase } from '../../src/data/app-database.ts';
import { appStorage } from '../../src/data/app-storage.ts';
import { preferences } from '../../src/platform/preferences.ts';

/** Shows whether a record is whole. */
const filling = (value: number): string => String(value).repeat(20_000);

/** Writes ever higher numbers everywhere and tells which of them are stored. */
export async function writeOn(from: number, answered: (place: string, value: number) => void): Promise<void> {
  const db = await openAppDatabase();
  async function repeat(place: string, write: (value: number) => Promise<unknown>) {
    for (let value = from; ; value++) {
      await write(value);
      answered(place, value);
    }
  }
  void repeat('settings', async (value) => {
    void preferences.set('filling', filling(value));
    await preferences.set('value', value);
  });
  void repeat('store', (value) =>
    appStorage.write('trial', json, { value, filling: filling(value) }, { persistent: true }),
  );
  void repeat('database', (value) =>
    db.batch([
      { sql: 'INSERT INTO search_record (keyword, timestamp) VALUES (?, ?)', args: [filling(value), value] },
      { sql: 'INSERT INTO used_photo_history (path) VALUES (?)', args: [String(value)] },
    ]),
  );
}

/** The highest number in each place; -1 where the record isn't whole. */
export async function readBack(): Promise<Record<string, number>> {
  await preferences.load();
  const stored = (await appStorage.read('trial', json, { persistent: true })) as { value: number; filling: string };
  const db = await openAppDatabase();
  const [row] = await db.select('SELECT * FROM search_record ORDER BY timestamp DESC LIMIT 1');
  const [photo] = await db.select('SELECT path FROM used_photo_history ORDER BY CAST(path AS INTEGER) DESC LIMIT 1');
  const check = (value: unknown, found: unknown) => {
    return value === undefined ? 0 : found === filling(Number(value)) ? Number(value) : -1;
  };
  return {
    settings: check(preferences.getInt('value'), preferences.getText('filling')),
    store: check(stored?.value, stored?.filling),
    database: String(row?.timestamp) === String(photo?.path) ? check(row?.timestamp, row?.keyword) : -1,
  };
}
