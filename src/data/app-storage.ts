import type { Codec } from '../common/record';
import { files, type Path } from '../platform/files';
import { readJsonFile, readKeptJsonFile } from '../platform/json-file';

interface Place {
  /** Kept until the app is removed; otherwise the record may be cleared with the temporary files. */
  persistent?: boolean;
}

interface Key {
  /** The value that is being written. */
  pending?: { value: unknown } | undefined;
  reading?: Promise<unknown> | undefined;
  last: Promise<unknown>;
}

/** Keeps small records as one file each. Work on one record happens in the order of the calls. */
export class AppStorage {
  readonly #keys = new Map<string, Key>();

  /** Gives nothing when there is no such record, or none that can be read. */
  async read<T>(name: string, codec: Codec<T>, { persistent = false }: Place = {}): Promise<T | undefined> {
    const key = this.#key(name);
    if (key.pending) return key.pending.value as T;
    key.reading ??= this.#queue(key, async () => {
      if (persistent) await moveToSupport(name);
      const readFile = persistent ? readKeptJsonFile : readJsonFile;
      return readFile(await this.path(name, { persistent }), codec.read);
    }).finally(() => {
      key.reading = undefined;
    });
    return key.reading as Promise<T | undefined>;
  }

  /** Readable at once; ends when the record is on the disk. A codec of long records may give their text as a blob. */
  async write<T>(name: string, codec: Codec<T>, value: T, { persistent = false }: Place = {}): Promise<void> {
    const key = this.#key(name);
    const pending = { value };
    key.pending = pending;
    await this.#queue(key, async () => {
      const written = await codec.write(value);
      await files.write(
        await this.path(name, { persistent }),
        written instanceof Blob ? written : JSON.stringify(written),
        { keepsEarlier: persistent },
      );
    }).finally(() => {
      if (key.pending === pending) key.pending = undefined;
    });
  }

  /** Where a record lies, or will. */
  async path(name: string, { persistent = false }: Place = {}): Promise<Path> {
    return `${persistent ? await files.supportDir() : await files.temporaryDir()}/${fileName(name)}`;
  }

  #key(name: string): Key {
    const known = this.#keys.get(name);
    if (known) return known;
    const key: Key = { last: Promise.resolve() };
    this.#keys.set(name, key);
    return key;
  }

  #queue<T>(key: Key, run: () => Promise<T>): Promise<T> {
    const result = key.last.then(run);
    key.last = result.catch(() => undefined);
    return result;
  }
}

function fileName(key: string): string {
  if (key.length < 1 || key.length > 64) throw new RangeError('Key len 1~64.');
  const digits = Array.from(new TextEncoder().encode(key), (byte) => byte.toString(16).padStart(2, '0'));
  return `.storage/${digits.join('')}.store`;
}

/** A record that was written as a temporary one before moves over when it is asked for as a lasting one. */
async function moveToSupport(key: string): Promise<void> {
  const path = `${await files.supportDir()}/${fileName(key)}`;
  const temporary = `${await files.temporaryDir()}/${fileName(key)}`;
  if (!(await files.exists(path)) && (await files.exists(temporary))) await files.rename(temporary, path);
}

/** The user's works and the configuration. */
export const appStorage = new AppStorage();
/** What the photo picker remembers. */
export const pickerCacheStore = new AppStorage();
