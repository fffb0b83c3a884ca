import { systemClock } from '../common/clock';
import type { Off } from '../common/scope';
import type { Answer, Question } from './worker-answers';

interface Options {
  restAfter?: number;
  takesPictures?: boolean;
}

interface Request extends Question {
  resolve(result: unknown): void;
  reject(reason: unknown): void;
}

/** What a worker can be asked. */
type Calls<Service> = { [Call in keyof Service]: (...args: never[]) => unknown };

/**
 * Gives one worker its requests, one at a time and in their order. It starts with the first one. When it dies, all that
 * waited fails, and the next request gets a new worker. With `restAfter` one that has had nothing to do for so many
 * milliseconds is ended, too, and gives its memory back.
 *
 * The worker gets copies of the pictures among the arguments. They stay the caller's own, who keeps them open until it
 * has answered. With `takesPictures` it gets the pictures themselves, and nothing is copied.
 */
export class WorkerQueue<Service extends Calls<Service>> {
  readonly #start: () => Worker;
  readonly #options: Options;
  #worker: Worker | undefined;
  /** The first one is at work. */
  #requests: Request[] = [];
  #nextId = 0;
  #stayAwake: Off = () => undefined;

  constructor(start: () => Worker, options: Options = {}) {
    this.#start = start;
    this.#options = options;
  }

  /** How many requests have no answer yet. */
  get waiting(): number {
    return this.#requests.length;
  }

  async ask<Call extends keyof Service & string>(
    call: Call,
    args: Parameters<Service[Call]>,
    signal?: AbortSignal,
  ): Promise<Awaited<ReturnType<Service[Call]>>> {
    signal?.throwIfAborted();
    this.#stayAwake();
    let cancel = () => {};
    try {
      return await new Promise((resolve, reject) => {
        const request = { id: this.#nextId++, call, args, resolve: resolve as Request['resolve'], reject };
        cancel = () => {
          reject(signal?.reason);
          this.#forget(request);
        };
        signal?.addEventListener('abort', cancel);
        this.#requests.push(request);
        if (this.#requests.length === 1) void this.#send(request);
      });
    } finally {
      signal?.removeEventListener('abort', cancel);
    }
  }

  /** The worker can't be interrupted: what it works at keeps its place until the answer has come. */
  #forget(request: Request): void {
    this.#requests = this.#requests.filter((one, place) => place === 0 || one !== request);
  }

  async #send({ id, call, args, reject }: Request): Promise<void> {
    const { takesPictures } = this.#options;
    const copies = args.map((arg) => (arg instanceof ImageBitmap && !takesPictures ? createImageBitmap(arg) : arg));
    try {
      const own = await Promise.all(copies);
      this.#worker ??= this.#open();
      const pictures = own.filter((arg) => arg instanceof ImageBitmap);
      this.#worker.postMessage({ id, call, args: own } satisfies Question, pictures);
    } catch (error) {
      reject(error);
      // Unless the worker has died in the meantime, and another request stands in this one's place.
      if (this.#requests[0]?.id === id) this.#next();
    }
  }

  #open(): Worker {
    const worker = this.#start();
    worker.onmessage = ({ data }: MessageEvent<Answer>) => {
      const [request] = this.#requests;
      if (request?.id !== data.id) return;
      if ('error' in data) request.reject(data.error);
      else request.resolve(data.result);
      this.#next();
    };
    worker.onerror = ({ message }) => {
      const problem = new Error(`The worker stopped. ${message ?? ''}`);
      this.#stop();
      for (const request of this.#requests.splice(0)) request.reject(problem);
    };
    return worker;
  }

  #next(): void {
    this.#requests.shift();
    const [next] = this.#requests;
    if (next) void this.#send(next);
    else if (this.#options.restAfter) this.#stayAwake = systemClock.after(this.#options.restAfter, () => this.#stop());
  }

  #stop(): void {
    this.#worker?.terminate();
    this.#worker = undefined;
  }
}
