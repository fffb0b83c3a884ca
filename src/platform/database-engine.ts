import type { Row, Statement } from './database';

/** What the page asks of the worker that runs SQLite. */
export interface EngineCalls {
  /** Gives the file's version, or nothing when it is damaged. */
  open(name: string): Promise<number | undefined>;
  /** Closes the file and gives its content. */
  closeAndRead(name: string): Uint8Array<ArrayBuffer>;
  /** Gives the file's content when that has changed since it was last asked for. */
  readChanged(name: string): Uint8Array<ArrayBuffer> | undefined;
  /** Closes and removes the file; the next `open` makes a new one. */
  remove(): void;
  /** Puts another file in its place and opens that. */
  replace(name: string, content: Uint8Array<ArrayBuffer>): Promise<number | undefined>;
  select(sql: string, args?: unknown[]): Row[];
  insert(sql: string, args?: unknown[]): number;
  change(sql: string, args?: unknown[]): number;
  batch(steps: readonly Statement[]): void;
  close(): void;
}
export interface Question {
  id: number;
  call: keyof EngineCalls;
  args: unknown[];
}
export interface Answer {
  id: number;
  result?: unknown;
  error?: string;
}

/** One worker with one database file. Calls run in their order. */
export class DatabaseEngine {
  readonly #worker = new Worker(new URL('./database.worker.ts', import.meta.url), { type: 'module' });
  readonly #waiting = new Map<number, { resolve(result: unknown): void; reject(error: Error): void }>();
  #nextId = 0;
  #end: Error | undefined;

  constructor() {
    this.#worker.onmessage = ({ data: { id, result, error } }: MessageEvent<Answer>) => {
      const waiting = this.#waiting.get(id);
      this.#waiting.delete(id);
      if (error === undefined) waiting?.resolve(result);
      else waiting?.reject(new Error(error));
    };
    this.#worker.onerror = ({ message }) => this.end(`The database stopped. ${message ?? ''}`);
  }

  ask<Call extends keyof EngineCalls>(
    call: Call,
    ...args: Parameters<EngineCalls[Call]>
  ): Promise<Awaited<ReturnType<EngineCalls[Call]>>> {
    if (this.#end) return Promise.reject(this.#end);
    const id = this.#nextId++;
    this.#worker.postMessage({ id, call, args } satisfies Question);
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, { resolve: resolve as (result: unknown) => void, reject });
    });
  }

  end(reason: string): void {
    this.#end ??= new Error(reason);
    this.#worker.terminate();
    for (const { reject } of this.#waiting.values()) reject(this.#end);
    this.#waiting.clear();
  }
}
