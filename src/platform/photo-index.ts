import { once } from '../common/once';
import { signal } from '../common/signals';
import { files, type Path } from './files';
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
  #lastWrite: Promise<unknown> = Promise.resolve();

  constructor(path: Path) {
    this.#path = path;
  }

  readonly rows = once(async () => (await readJsonFile(this.#path, readRows)) ?? []);

  /** Puts a photo at the end. It is on the disk before anybody sees it. */
  put(row: PhotoRow): Promise<void> {
    const write = this.#lastWrite.then(async () => {
      const rows = await this.rows();
      const known = rows.findIndex(([id]) => id === row[0]);
      const others = known < 0 ? rows : rows.toSpliced(known, 1);
      await files.write(this.#path, JSON.stringify([...others, row]));
      if (known >= 0) rows.splice(known, 1);
      rows.push(row);
      this.version.value++;
    });
    this.#lastWrite = write.catch(() => undefined);
    return write;
  }
}
