import type { PictureOrder } from './order.ts';

/** How many seconds the last picture of each recipe took. */
const known = new Map<string, number>();
const firstGuess = 5;

/** A picture on its way. */
export class Making {
  readonly done: Promise<void>;
  isDone = false;
  /** How many processes have begun it. */
  attempts = 0;
  #begun: number | undefined;
  #settle: (problem?: Error) => void = () => undefined;

  constructor(readonly order: PictureOrder) {
    this.done = new Promise((resolve, reject) => {
      this.#settle = (problem) => (problem ? reject(problem) : resolve());
    });
  }

  get hasBegun(): boolean {
    return this.#begun !== undefined;
  }

  /** As far as one knows; a picture that takes longer than usual is always nearly done. */
  get secondsLeft(): number {
    if (this.isDone) return 0;
    const usual = this.#usual;
    return Math.max(usual - this.#seconds, usual * 0.05);
  }

  /** From 0 to 1. */
  get share(): number {
    return 1 - this.secondsLeft / this.#usual;
  }

  begin(): void {
    this.attempts++;
    this.#begun = performance.now();
  }

  end(problem?: Error): void {
    if (!problem) {
      known.set(this.order.recipe, this.#seconds);
      this.isDone = true;
    }
    this.#settle(problem);
  }

  get #usual(): number {
    return known.get(this.order.recipe) ?? firstGuess;
  }

  get #seconds(): number {
    return this.#begun === undefined ? 0 : (performance.now() - this.#begun) / 1000;
  }
}
