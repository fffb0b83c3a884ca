import { appLogError } from '../common/logger';
import { uniqueTime } from '../common/unique-time';
import { earlier, files, type Path } from './files';

/** Reads a file of ours. A damaged one is kept aside, with a line in the log, and counts as absent from then on. */
export async function readJsonFile<T>(path: Path, read: (value: unknown) => T): Promise<T | undefined> {
  if (!(await files.exists(path))) return undefined;
  const bytes = await files.readBytes(path);
  try {
    return read(JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes)));
  } catch (error) {
    const aside = `${path}.damaged-${uniqueTime()}`;
    await files.rename(path, aside);
    appLogError(`${path} is damaged; it is kept as ${aside}`, error);
    return undefined;
  }
}

/** The same for a file whose writes keep the earlier one: that stands in for it. */
export async function readKeptJsonFile<T>(path: Path, read: (value: unknown) => T): Promise<T | undefined> {
  return (await readJsonFile(path, read)) ?? readJsonFile(earlier(path), read);
}
