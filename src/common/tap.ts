/** When the finger came; an app that is busy hears of it later, and of two taps at once. */
const tapTime = (): number => globalThis.event?.timeStamp ?? performance.now();

/** Refuses what comes less than 300 ms after the last accepted tap, so that a double tap starts one thing only. */
export class TapThrottle {
  #last = -Infinity;

  accept(now = tapTime()): boolean {
    if (this.isTooSoon(now)) return false;
    this.#last = now;
    return true;
  }

  isTooSoon(now = tapTime()): boolean {
    return now - this.#last < 300;
  }
}

const general = new TapThrottle();

/** Asked by every tap that opens a page or starts a job; false means: do nothing. */
export const acceptTap = (): boolean => general.accept();

/** Whether a touch belongs to a double tap that has already started its one thing. */
export const isSecondTap = (): boolean => general.isTooSoon();

/** For one button: refuses a tap that comes less than 500 ms after the one before, which may have been refused too. */
export class TapGuard {
  #last = -Infinity;

  accept(now = tapTime()): boolean {
    const isSlow = now - this.#last >= 500;
    this.#last = now;
    return isSlow;
  }
}
