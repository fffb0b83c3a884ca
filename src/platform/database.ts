import { appLogError } from '../common/logger';
import { uniqueTime } from '../common/unique-time';
import { DatabaseEngine } from './database-engine';
import { files } from './files';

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
   * A damaged file, or one of a newer version, is kept aside and a new one begun.
   */
  open(name: string, version: number, upgrade: (db: Database, from: number) => Promise<void>): Promise<Database>;
}

async function openCurrent(engine: DatabaseEngine, name: string, version: number): Promise<number> {
  const found = await engine.ask('open', name);
  if (found !== undefined && found <= version) return found;
  const reason = found === undefined ? 'is damaged' : `has version ${found}, which is newer than ${version}`;
  const aside = `${await files.supportDir()}/${name}.${uniqueTime()}`;
  await files.write(aside, await engine.ask('closeAndRead', name));
  await engine.ask('remove');
  appLogError(`The database ${name} ${reason}; it is kept as ${aside}`);
  return (await engine.ask('open', name)) ?? 0;
}

export const databases: Databases = {
  async open(name, version, upgrade) {
    const engine = new DatabaseEngine();
    const db: Database = {
      select: (sql, args) => engine.ask('select', sql, args),
      insert: (sql, args) => engine.ask('insert', sql, args),
      change: (sql, args) => engine.ask('change', sql, args),
      batch: (steps) => engine.ask('batch', steps),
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
