import { afterEach, expect, test, vi } from 'vitest';
import type { Database } from '../platform/database';
import { files } from '../platform/files';
import { openDatabaseFile } from './app-database';
import { currentVersion } from './database-steps';

const opened: Database[] = [];
let name = '';
let count = 0;

async function open(version = currentVersion): Promise<Database> {
  const db = await openDatabaseFile(name, version);
  opened.push(db);
  return db;
}
const tablesOf = async (db: Database) =>
  (await db.select("SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'")).map(
    (row) => row.name,
  );
const versionOf = async (db: Database) => (await db.select('PRAGMA user_version'))[0]?.user_version;
const asideFiles = async () => (await files.list('/data')).filter((file) => file.name.startsWith(`${name}.`));

function freshName() {
  name = `trial-${Date.now()}-${count++}.db`;
}
afterEach(async () => {
  await Promise.allSettled(opened.splice(0).map((db) => db.close()));
  vi.restoreAllMocks();
});

test('a new file gets every table', async () => {
  freshName();
  const db = await open();
  expect((await tablesOf(db)).sort()).toEqual([
    'ai_photo_render_history',
    'composite_saved',
    'face_history',
    'favorite',
    'magic_input_history',
    'model_history',
    'photo_history',
    'search_record',
    'used_photo_history',
  ]);
  const columns = await db.select('PRAGMA table_info(favorite)');
  expect(columns).toHaveLength(28);
});

test.each([7, 16, 18])('a file of version %i keeps its rows', async (version) => {
  freshName();
  const old = await open(version);
  if (version === 16) await old.change('CREATE TABLE video_history (_id INTEGER)');
  for (const [id, flag] of [
    [1, true],
    [2, false],
  ]) {
    await old.insert('INSERT INTO favorite (model_id, model_name, support_custom_prompt) VALUES (?, ?, ?)', [
      id,
      'Name',
      flag,
    ]);
  }
  await old.close();

  const db = await open();
  const prompts = await db.select('SELECT support_custom_prompt_new AS prompt FROM favorite ORDER BY model_id');
  expect(prompts).toEqual(version === 18 ? [{ prompt: 0 }, { prompt: 0 }] : [{ prompt: 1 }, { prompt: 0 }]);
  expect(await versionOf(db)).toBe(19);
  expect(await tablesOf(db)).not.toContain('video_history');
});

test('an upgrade that fails leaves the file as it was, and the next open tries again', async () => {
  freshName();
  const old = await open(16);
  await old.change('ALTER TABLE favorite ADD COLUMN support_custom_prompt_new TEXT');
  await old.close();
  await expect(open()).rejects.toThrow('duplicate column');
  const again = await open(16);
  expect(await versionOf(again)).toBe(16);
  expect(await tablesOf(again)).not.toContain('ai_photo_render_history');
});

test.each([
  ['newer', (db: Database) => db.change('PRAGMA user_version = 20')],
  [
    'damaged',
    async (db: Database) => {
      await db.change('PRAGMA writable_schema = on');
      await db.change("UPDATE sqlite_master SET rootpage = 9999 WHERE name = 'favorite'");
    },
  ],
])('a %s file without a copy is kept aside and a new one begun', async (_, spoil) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  freshName();
  const old = await open();
  await old.insert('INSERT INTO used_photo_history (path) VALUES (?)', ['old.jpg']);
  await spoil(old);
  await old.close();
  await files.idle();
  await files.remove(`/data/${name}-copy`).catch(() => undefined);

  const db = await open();
  expect(await db.select('SELECT * FROM used_photo_history')).toEqual([]);
  expect(await versionOf(db)).toBe(19);
  const [aside] = await asideFiles();
  expect(new TextDecoder().decode(await files.readBytes(`/data/${aside?.name}`))).toContain('old.jpg');
  expect(log.mock.calls.flat().join()).toContain(`it is kept as /data/${aside?.name}`);
});

test('what stood in a damaged file is there again, but for its last second', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  freshName();
  const old = await open();
  await old.insert('INSERT INTO used_photo_history (path) VALUES (?)', ['old.jpg']);
  const copy = () => files.readText(`/data/${name}-copy`).catch(() => '');
  await vi.waitUntil(async () => (await copy()).includes('old.jpg'), 10_000);
  await old.close();
  const folder = `/.databases/${name}/.opaque`;
  for (const file of await files.list(folder)) await files.write(`${folder}/${file.name}`, 'damaged');

  expect(await (await open()).select('SELECT path FROM used_photo_history')).toEqual([{ path: 'old.jpg' }]);
});

test('a file that can not be kept aside stays until it can', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  freshName();
  const old = await open();
  await old.insert('INSERT INTO used_photo_history (path) VALUES (?)', ['old.jpg']);
  await old.change('PRAGMA user_version = 20');
  await old.close();

  vi.spyOn(files, 'write').mockRejectedValueOnce(new Error('The disk is full.'));
  await expect(open()).rejects.toThrow('The disk is full.');
  await open();
  const [aside] = await asideFiles();
  expect(new TextDecoder().decode(await files.readBytes(`/data/${aside?.name}`))).toContain('old.jpg');
});
