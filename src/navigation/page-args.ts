import type { ResultSource, ResultToolType } from './routes';

/** Names one value that pages hand along. Keys are told apart by identity. */
export class PageArgKey<T> {
  /** Never set: it only carries the type. */
  declare readonly type: T;
  constructor(readonly name?: string) {}
}

export const modelIdArg = new PageArgKey<number>('model_id');
export const groupIdArg = new PageArgKey<string>('group_id');
export const imagePathArg = new PageArgKey<string>('img_path');
export const promptArg = new PageArgKey<string>('prompt');
export const startToolArg = new PageArgKey<ResultToolType>('editor_init_type');
/** The place on screen that opened the flow. */
export const entrySourceArg = new PageArgKey<number>();
export const listIndexArg = new PageArgKey<number>();
export const resultSourceArg = new PageArgKey<ResultSource>();
/** Whoever opened the flow goes on once it has led to something. */
export const returnsArg = new PageArgKey<boolean>();

/** Values that travel along a navigation: what a page doesn't know itself, it finds in the one that opened it. */
export class PageArgs {
  readonly #values = new Map<PageArgKey<unknown>, unknown>();
  constructor(readonly parent?: PageArgs) {}

  get<T>(key: PageArgKey<T>): T | undefined {
    return (this.#values.get(key) as T | undefined) ?? this.parent?.get(key);
  }

  /** Keeps a value here; an absent one changes nothing. */
  set<T>(key: PageArgKey<T>, value: T | null | undefined): this {
    if (value !== undefined && value !== null) this.#values.set(key, value);
    return this;
  }

  /** Like `set`, unless this very map has a value already; its parents don't count. */
  setIfAbsent<T>(key: PageArgKey<T>, value: T | null | undefined): this {
    return this.#values.has(key) ? this : this.set(key, value);
  }
}
