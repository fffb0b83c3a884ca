/** Refuses what comes less than 300 ms after the last accepted tap, so that a double tap starts one thing only. */
export class TapThrottle {
  #last = -Infinity;

  accept(now = Date.now()): boolean {
    if (Math.abs(now - this.#last) < 300) return false;
    this.#last = now;
    return true;
  }
}

const general = new TapThrottle();

/** Asked by every tap that opens a page or starts a job; false means: do nothing. */
export const acceptTap = (): boolean => general.accept();

/** For one button: refuses a tap that comes less than 500 ms after the one before, which may have been refused too. */
export class TapGuard {
  #last = -Infinity;

  accept(now = performance.now()): boolean {
    const isSlow = now - this.#last >= 500;
    this.#last = now;
    return isSlow;
  }
}
