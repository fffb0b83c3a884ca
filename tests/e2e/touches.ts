import type { Page } from '@playwright/test';

type Place = readonly [x: number, y: number];

/** Real fingers on the screen. */
export async function fingersOn(page: Page) {
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', places: readonly Place[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: places.map(([x, y], id) => ({ x, y, id })) });

  /** Each finger comes down, goes its way from place to place, and leaves. */
  return async (...ways: readonly (readonly Place[])[]): Promise<void> => {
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
    await touch('touchEnd', []);
  };
}
