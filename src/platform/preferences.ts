import { appLogError } from '../common/logger';
import { merged, once } from '../common/once';
import { files } from './files';
import { readKeptJsonFile } from './json-file';

type Value = boolean | number | string | string[];

/** Small values by name. Reads answer from memory; writes that come together reach the disk in one go. */
interface Preferences {
  /** Must have ended before anything is read. Shared by all callers; after a failure the next call tries again. */
  load(): Promise<void>;
  /** Undefined when unset; a value of another type is an error. */
  getBool(key: string): boolean | undefined;
  getInt(key: string): number | undefined;
  getReal(key: string): number | undefined;
  getText(key: string): string | undefined;
  getTextList(key: string): string[] | undefined;
  /** Readable at once; answers when it is stored, with false when that failed. */
  set(key: string, value: Value): Promise<boolean>;
  remove(key: string): Promise<boolean>;
  keys(): Set<string>;
}

const fileName = 'preferences.json';

function readValues(stored: unknown): Map<string, Value> {
  if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) throw new TypeError('An object expected');
  return new Map(Object.entries(stored));
}

export class FilePreferences implements Preferences {
  #values: Map<string, Value> | undefined;

  readonly load = once(async () => {
    this.#values = (await readKeptJsonFile(await this.#path(), readValues)) ?? new Map();
  });

  getBool = (key: string) => this.#get(key, (value) => typeof value === 'boolean');
  getInt = (key: string) => this.#get(key, (value): value is number => Number.isInteger(value));
  getReal = (key: string) => this.#get(key, (value) => typeof value === 'number');
  getText = (key: string) => this.#get(key, (value) => typeof value === 'string');
  getTextList = (key: string) => this.#get(key, (value) => Array.isArray(value));

  set(key: string, value: Value): Promise<boolean> {
    this.#loaded.set(key, value);
    return this.#store();
  }

  remove(key: string): Promise<boolean> {
    this.#loaded.delete(key);
    return this.#store();
  }

  keys = (): Set<string> => new Set(this.#loaded.keys());

  get #loaded(): Map<string, Value> {
    if (!this.#values) throw new Error('The settings are not loaded yet.');
    return this.#values;
  }

  #get<T extends Value>(key: string, isRight: (value: Value) => value is T): T | undefined {
    const value = this.#loaded.get(key);
    if (value === undefined) return undefined;
    if (!isRight(value)) throw new TypeError(`The setting "${key}" holds another type.`);
    return value;
  }

  async #path(): Promise<string> {
    return `${await files.supportDir()}/${fileName}`;
  }

  readonly #store = merged(async () => {
    try {
      const text = JSON.stringify(Object.fromEntries(this.#loaded));
      await files.write(await this.#path(), text, { keepsEarlier: true });
      return true;
    } catch (error) {
      appLogError('The settings could not be stored', error);
      return false;
    }
  });
}

export const preferences: Preferences = new FilePreferences();
