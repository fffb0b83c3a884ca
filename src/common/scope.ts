import { appLogError } from './logger';

export interface Disposable {
  dispose(): void;
}

/** Ends a subscription or a timer; calling it twice does no harm. */
export type Off = () => void;

/** Keeps what belongs to one page or popup and releases it, newest first, when that is gone. */
export class Scope implements Disposable {
  readonly #kept = new Map<string, Disposable>();
  readonly #end = new AbortController();

  /** Aborts when the scope is disposed. */
  get signal(): AbortSignal {
    return this.#end.signal;
  }

  /** Returns what is kept under the key; creates it on the first call. */
  keep<T extends Disposable>(key: string, create: () => T): T {
    const known = this.#kept.get(key);
    if (known) return known as T;
    const created = create();
    this.#kept.set(key, created);
    return created;
  }

  dispose(): void {
    this.#end.abort();
    const kept = [...this.#kept.values()].reverse();
    this.#kept.clear();
    for (const item of kept) {
      try {
        item.dispose();
      } catch (error) {
        appLogError('Something that belonged to a page did not end', error);
      }
    }
  }
}
