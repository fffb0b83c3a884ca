import type { Page } from '@playwright/test';

type Place = readonly [x: number, y: number];

interface Way {
  /** Between two places. */
  pause?: number;
  steps?: number;
  /** They stay down. */
  stays?: boolean;
}

/** Touches the screen as fingers do: all go down at once, move along their ways and leave. */
export async function fingersOn(page: Page) {
  const browser = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', places: readonly Place[]) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints: places.map(([x, y], id) => ({ x, y, id })) });

  async function move(from: readonly Place[], to: readonly Place[], { pause = 16, steps = 10, stays }: Way = {}) {
    await touch('touchStart', from);
    for (let step = 1; step <= steps; step++) {
      const part = step / steps;
      const between = from.map(([x, y], finger): Place => {
        const [endX, endY] = to[finger] ?? [x, y];
        return [x + (endX - x) * part, y + (endY - y) * part];
      });
      await touch('touchMove', between);
      await page.waitForTimeout(pause);
    }
    if (!stays) await lift();
  }

  const lift = () => touch('touchEnd', []);

  async function tap(at: Place, times = 1) {
    for (let count = 0; count < times; count++) {
      await touch('touchStart', [at]);
      await lift();
    }
  }

  return { move, tap, lift };
}
