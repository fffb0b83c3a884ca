import { pageMemory } from './measures.ts';
import type { Bench } from './run.ts';

interface Seen {
  /** The times between frames while the list moves. */
  frames: number[];
  /** The most that were there at once. */
  players: number;
}

/** A list of 500 moving previews, scrolled up and down. */
export default async function measure({ sources, openPage, print }: Bench): Promise<void> {
  const { page, context } = await openPage(4);
  const session = await context.newCDPSession(page);
  await page.goto(`${await sources()}dev/views.html?section=previews`);
  await page.waitForSelector('#feed video', { timeout: 30_000 });
  await page.evaluate(() => {
    const seen: Seen = { frames: [], players: 0 };
    Object.assign(globalThis, { seen });
    let last = performance.now();
    let place = 0;
    requestAnimationFrame(function look(now) {
      const { scrollTop = 0 } = document.getElementById('feed') ?? {};
      if (scrollTop !== place) seen.frames.push(now - last);
      place = scrollTop;
      last = now;
      seen.players = Math.max(seen.players, document.querySelectorAll('video').length);
      requestAnimationFrame(look);
    });
  });

  async function scroll(yDistance: number): Promise<void> {
    const finger = { x: 200, y: 500, gestureSourceType: 'mouse' } as const;
    await session.send('Input.synthesizeScrollGesture', { ...finger, yDistance, speed: 3000 });
    await page.waitForTimeout(1000);
  }

  const used: string[] = [];
  for (let round = 1; round <= 6; round++) {
    await scroll(-12_000);
    await scroll(12_000);
    if (round >= 3) used.push(await pageMemory(session));
  }
  const { frames, players } = await page.evaluate(() => (globalThis as unknown as { seen: Seen }).seen);
  const inTime = frames.filter((time) => time <= 50).length / frames.length;
  print('frames within 50 ms while it scrolls, processor slowed 4 times (%)', (100 * inTime).toFixed(1));
  print('players at once, at most', players);
  print('memory after the third and the sixth time up and down', `${used[0]}; ${used.at(-1)}`);
  await context.close();
}
