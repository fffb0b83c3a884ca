import { systemClock } from '../common/clock';
import { appLogError } from '../common/logger';
import { merged } from '../common/once';
import { uniqueTime } from '../common/unique-time';
import { DatabaseEngine } from './database-engine';
import { files, type Path } from './files';

export type Row = Record<string, unknown>;
export interface Statement {
  sql: string;
  args?: unknown[];
}

/** An open database. Values go in as arguments, never inside a statement's text. */
export interface Database {
  select(sql: string, args?: unknown[]): Promise<Row[]>;
  /** Gives the new row's id. */
  insert(sql: string, args?: unknown[]): Promise<number>;
  /** Gives the number of changed rows. */
  change(sql: string, args?: unknown[]): Promise<number>;
  /** All statements or none. */
  batch(steps: readonly Statement[]): Promise<void>;
  /** Ends what was asked before, then lets go of the file, so that another tab can open it. */
  close(): Promise<void>;
}

interface Databases {
  /**
   * Opens a file at a version; `upgrade` brings an older one there, as a whole or not at all. A new file has version 0.
   * A damaged file, or one of a newer version, is kept aside; its last good copy takes its place, or else a new one.
   */
  open(name: string, version: number, upgrade: (db: Database, from: number) => Promise<void>): Promise<Database>;
}

/** Damage can also make a file look as if it had never been there. */
async function openCurrent(engine: DatabaseEngine, name: string, version: number): Promise<number> {
  const found = await engine.ask('open', name);
  if (found && found <= version) return found;
  if (found !== 0) await putAside(engine, name, version, found);
  const copy = await files.readBytes(await copyOf(name)).catch(() => undefined);
  const copied = copy && (await engine.ask('replace', name, copy).catch(() => undefined));
  if (copied !== undefined && copied <= version) return copied;
  await engine.ask('remove');
  return (await engine.ask('open', name)) ?? 0;
}

async function putAside(engine: DatabaseEngine, name: string, version: number, found?: number): Promise<void> {
  const reason = found === undefined ? 'is damaged' : `has version ${found}, which is newer than ${version}`;
  const aside = `${await files.supportDir()}/${name}.${uniqueTime()}`;
  await files.write(aside, await engine.ask('closeAndRead', name));
  await engine.ask('remove');
  appLogError(`The database ${name} ${reason}; it is kept as ${aside}`);
}

const copyOf = async (name: string): Promise<Path> => `${await files.supportDir()}/${name}-copy`;

/** Gives what copies a file soon after it was used, if it has changed. */
function copier(engine: DatabaseEngine, name: string): () => Promise<void> {
  return merged(async () => {
    await systemClock.sleep(1000);
    const content = await engine.ask('readChanged', name);
    if (content) await files.write(await copyOf(name), content);
  });
}

export const databases: Databases = {
  async open(name, version, upgrade) {
    const engine = new DatabaseEngine();
    const copy = copier(engine, name);
    const use: DatabaseEngine['ask'] = (...call) => {
      // Without a copy, the file itself is still there.
      copy().catch(() => undefined);
      return engine.ask(...call);
    };
    const db: Database = {
      select: (sql, args) => use('select', sql, args),
      insert: (sql, args) => use('insert', sql, args),
      change: (sql, args) => use('change', sql, args),
      batch: (steps) => use('batch', steps),
      async close() {
        await engine.ask('close');
        engine.end('The database is closed.');
      },
    };
    try {
      const found = await openCurrent(engine, name, version);
      if (found < version) {
        await db.change('BEGIN');
        await upgrade(db, found);
        await db.change(`PRAGMA user_version = ${Math.trunc(version)}`);
        await db.change('COMMIT');
      }
      return db;
    } catch (error) {
      engine.end(`The database could not be opened. ${error}`);
      throw error;
    }
  },
};
