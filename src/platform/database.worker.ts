import sqlite3InitModule, { type BindingSpec, type Database, type SAHPoolUtil } from '@sqlite.org/sqlite-wasm';
import type { Answer, EngineCalls, Question } from './database-engine';

let pool: SAHPoolUtil;
let db: Database;
/** How many changes had been made when the content was last read. */
let readAfter = -1;

/** A page that has just closed may still hold the files for a moment. */
async function openPool(directory: string): Promise<SAHPoolUtil> {
  const sqlite3 = await sqlite3InitModule();
  const options = {
    directory,
    // Without this, a failed start removes the databases.
    preserveOnInitFailure: true,
    // Without this, every attempt gets the answer of the first one.
    forceReinitIfPreviouslyFailed: true,
  };
  for (let attempt = 1; ; attempt++) {
    try {
      return await sqlite3.installOpfsSAHPoolVfs(options);
    } catch (error) {
      if (attempt === 60) throw error;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }
}

function readVersion(): number | undefined {
  try {
    const isWhole = db.selectValue('PRAGMA quick_check(1)') === 'ok';
    return isWhole ? Number(db.selectValue('PRAGMA user_version')) : undefined;
  } catch {
    return undefined;
  }
}

const calls: EngineCalls = {
  async open(name) {
    pool ??= await openPool(`.databases/${name}`);
    db = new pool.OpfsSAHPoolDb(`/${name}`);
    return readVersion();
  },
  closeAndRead(name) {
    db.close();
    return pool.exportFile(`/${name}`) as Uint8Array<ArrayBuffer>;
  },
  readChanged(name) {
    const changes = Number(db.changes(true));
    if (changes === readAfter) return undefined;
    readAfter = changes;
    return pool.exportFile(`/${name}`) as Uint8Array<ArrayBuffer>;
  },
  remove() {
    db.close();
    // A journal that stayed behind would be played into the next file of this name.
    for (const file of pool.getFileNames()) pool.unlink(file);
  },
  async replace(name, content) {
    calls.remove();
    await pool.importDb(`/${name}`, content);
    return calls.open(name);
  },
  select: (sql, args) => db.selectObjects(sql, args as BindingSpec),
  change: (sql, args) => db.exec(sql, { bind: args as BindingSpec }).changes(),
  insert(sql, args) {
    db.exec(sql, { bind: args as BindingSpec });
    return Number(db.selectValue('SELECT last_insert_rowid()'));
  },
  batch(steps) {
    // Unlike a transaction, a savepoint may lie within another one.
    db.savepoint(() => {
      for (const { sql, args } of steps) db.exec(sql, { bind: args as BindingSpec });
    });
  },
  close() {
    db.close();
    pool.pauseVfs();
  },
};

let last: Promise<unknown> = Promise.resolve();
addEventListener('message', ({ data: { id, call, args } }: MessageEvent<Question>) => {
  last = last.then(async () => {
    let answer: Answer;
    try {
      answer = { id, result: await (calls[call] as (...args: unknown[]) => unknown)(...args) };
    } catch (error) {
      answer = { id, error: String((error as Error)?.message ?? error) };
    }
    postMessage(answer);
  });
});
