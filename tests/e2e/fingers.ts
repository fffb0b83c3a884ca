import type { Locator, Page } from '@playwright/test';

type Place = readonly [x: number, y: number];
/** Of one finger, from place to place. */
type Way = readonly Place[];

/** Real fingers on the screen. */
export async function fingersOn(page: Page) {
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', places: readonly Place[], timestamp?: number) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map(([x, y], id) => ({ x, y, id })),
      ...(timestamp && { timestamp }),
    });

  /** Each finger comes down, goes its way and stays there. */
  async function drag(...ways: readonly Way[]): Promise<void> {
    const steps = 8;
    const placesAt = (leg: number, part: number) =>
      ways.map((way): Place => {
        const [x, y] = way[leg] as Place;
        const [nextX, nextY] = way[leg + 1] ?? ([x, y] as const);
        return [x + (nextX - x) * part, y + (nextY - y) * part];
      });
    for (const count of ways.keys()) await touch('touchStart', placesAt(0, 0).slice(0, count + 1));
    for (let leg = 0; leg < (ways[0]?.length ?? 0) - 1; leg++) {
      for (let step = 1; step <= steps; step++) await touch('touchMove', placesAt(leg, step / steps));
    }
  }

  const lift = () => touch('touchEnd', []);

  /** The same, and the fingers leave. */
  async function move(...ways: readonly Way[]): Promise<void> {
    await drag(...ways);
    await lift();
  }

  /** As quick as people do it, however slow the machine is. */
  async function doubleTap(at: Place): Promise<void> {
    const begin = Date.now() / 1000;
    for (const time of [begin, begin + 0.1]) {
      await touch('touchStart', [at], time);
      await touch('touchEnd', [], time + 0.03);
    }
  }

  /** Taps a button as slowly as people do: Chromium now and then makes no click of a touch that takes no time. */
  async function press(button: Locator): Promise<void> {
    const box = await button.boundingBox();
    if (!box) throw new Error('There is no button.');
    await drag([[box.x + box.width / 2, box.y + box.height / 2]]);
    await page.waitForTimeout(80);
    await lift();
  }

  return { drag, lift, move, doubleTap, press };
}
