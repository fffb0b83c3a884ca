import { once } from '../common/once';
import { signal } from '../common/signals';
import { earlier, files, type Path } from './files';
import { readJsonFile } from './json-file';

/** One photo, in the order of the file's columns. Ten thousand of them are read at once, so they stay as they are. */
export type PhotoRow = [id: string, width: number, height: number, album: string, size: number, modifiedAt: number];

function readRows(stored: unknown): PhotoRow[] {
  if (!Array.isArray(stored) || !stored.every((row) => Array.isArray(row) && row.length === 6)) {
    throw new TypeError('A list of photos expected');
  }
  return stored;
}

/** What the library knows of its photos, the newest last. */
export class PhotoIndex {
  /** Rises with every change. */
  readonly version = signal(0);
  readonly #path: Path;
  readonly #stored: () => Promise<readonly PhotoRow[]>;
  #changed: readonly PhotoRow[] | undefined;
  #lastWrite: Promise<unknown> = Promise.resolve();

  /** `recover` gives the rows when there is no file, or a damaged one. */
  constructor(path: Path, recover: () => Promise<readonly PhotoRow[]>) {
    this.#path = path;
    this.#stored = once(async () => {
      const stored = await readJsonFile(path, readRows);
      if (stored) return stored;
      // Of what the photos themselves don't tell, the last but one list knows nearly all.
      const before = new Map((await readJsonFile(earlier(path), readRows))?.map((row) => [row[0], row]));
      const rows = (await recover()).map((row) => before.get(row[0]) ?? row);
      if (rows.length) await files.write(path, JSON.stringify(rows));
      return rows;
    });
  }

  async rows(): Promise<readonly PhotoRow[]> {
    const stored = await this.#stored();
    return this.#changed ?? stored;
  }

  /** Puts a photo at the end, or before some that stand there. */
  put(row: PhotoRow, newer = 0): Promise<void> {
    return this.#change((rows) => {
      const others = rows.filter(([id]) => id !== row[0]);
      return others.toSpliced(others.length - newer, 0, row);
    });
  }

  remove(ids: readonly string[]): Promise<void> {
    return this.#change((rows) => rows.filter(([id]) => !ids.includes(id)));
  }

  /** A change is on the disk before anybody sees it. */
  #change(edit: (rows: readonly PhotoRow[]) => readonly PhotoRow[]): Promise<void> {
    const write = this.#lastWrite.then(async () => {
      const rows = edit(await this.rows());
      await files.write(this.#path, JSON.stringify(rows), { keepsEarlier: true });
      this.#changed = rows;
      this.version.value++;
    });
    this.#lastWrite = write.catch(() => undefined);
    return write;
  }
}
