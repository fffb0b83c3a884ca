import { type Clock, sleepOn } from './clock';
import type { Off } from './scope';

/** A clock that stands still until a test turns it. */
export class TestClock implements Clock {
  #time: number;
  readonly #timers = new Set<{ at: number; every: number | undefined; callback: () => void }>();

  constructor(start = Date.UTC(2026, 0, 1)) {
    this.#time = start;
  }

  now = (): number => this.#time;
  monotonic = (): number => this.#time;
  after = (ms: number, callback: () => void): Off => this.#add(ms, undefined, callback);
  every = (ms: number, callback: () => void): Off => this.#add(ms, ms, callback);
  sleep = (ms: number, signal?: AbortSignal): Promise<void> => sleepOn(this, ms, signal);

  /** Lets time pass: runs what falls due, in order, and lets promises settle in between. */
  async turn(ms: number): Promise<void> {
    const end = this.#time + ms;
    await settle();
    for (;;) {
      const [next] = [...this.#timers].filter(({ at }) => at <= end).sort((a, b) => a.at - b.at);
      if (!next) break;
      this.#time = Math.max(this.#time, next.at);
      if (next.every === undefined) this.#timers.delete(next);
      else next.at += Math.max(1, next.every);
      next.callback();
      await settle();
    }
    this.#time = end;
  }

  #add(ms: number, every: number | undefined, callback: () => void): Off {
    const timer = { at: this.#time + Math.max(0, ms), every, callback };
    this.#timers.add(timer);
    return () => this.#timers.delete(timer);
  }
}

async function settle(): Promise<void> {
  for (let round = 0; round < 20; round++) await Promise.resolve();
}
