/** A few places for many who want one. Those who come too late wait in a line, from which the first drops out when it grows too long. */
export class Places {
  #free: number;
  readonly #line: ((isMine: boolean) => void)[] = [];

  constructor(
    capacity: number,
    private readonly longestLine = 6,
  ) {
    this.#free = capacity;
  }

  /** True: the place is taken until the signal aborts. False: there will be none; ask again later. */
  async take(signal: AbortSignal): Promise<boolean> {
    if (signal.aborted) return false;
    if (this.#free > 0) this.#free--;
    else if (!(await this.#wait(signal))) return false;
    if (signal.aborted) this.#leave();
    else signal.addEventListener('abort', () => this.#leave());
    return !signal.aborted;
  }

  #wait(signal: AbortSignal): Promise<boolean> {
    return new Promise((resolve) => {
      this.#line.push(resolve);
      if (this.#line.length > this.longestLine) this.#line.shift()?.(false);
      signal.addEventListener('abort', () => {
        const place = this.#line.indexOf(resolve);
        if (place >= 0) this.#line.splice(place, 1);
        resolve(false);
      });
    });
  }

  #leave(): void {
    const next = this.#line.shift();
    if (next) next(true);
    else this.#free++;
  }
}
