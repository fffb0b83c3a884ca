import { appLogTrace } from '../common/logger';
import { once } from '../common/once';
import { type Database, databases } from '../platform/database';
import { currentVersion, stepsBetween } from './database-steps';

let opening: Promise<Database> | undefined;

/** The app's database, opened by the first caller and shared by all. */
export const openAppDatabase = once(() => {
  opening = openDatabaseFile('ai_brell.db', currentVersion);
  return opening;
});

/** Ends what was asked before and lets go of the file; it can't be opened again. */
export async function closeAppDatabase(): Promise<void> {
  await (await opening)?.close();
}

/** Opens a file and brings it to a version. */
export function openDatabaseFile(name: string, to: number): Promise<Database> {
  return databases.open(name, to, async (db, from) => {
    appLogTrace(`upgrade db[${from} → ${to}]`);
    const steps = stepsBetween(from, to);
    for (const { version } of steps) appLogTrace(`at lower version ${version}`);
    await db.batch(steps.flatMap(({ statements }) => statements.map((sql) => ({ sql }))));
  });
}
