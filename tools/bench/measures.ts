import { readFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser, CDPSession, Page } from '@playwright/test';

/** Notes the time between a page's frames. Gives those since the last question, in milliseconds. */
export async function noteFrames(page: Page): Promise<() => Promise<number[]>> {
  await page.evaluate(() => {
    const frames: number[] = [];
    let last = performance.now();
    requestAnimationFrame(function note(now) {
      frames.push(now - last);
      last = now;
      requestAnimationFrame(note);
    });
    Object.assign(window, { frames });
  });
  return () => page.evaluate(() => (window as unknown as { frames: number[] }).frames.splice(0));
}

/** What a page's script holds. */
export async function pageMemory(session: CDPSession): Promise<string> {
  await session.send('HeapProfiler.collectGarbage');
  const { nodes } = await session.send('Memory.getDOMCounters');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  return `${(usedSize / 2 ** 20).toFixed(1)} MB, ${nodes} nodes`;
}

/** Of all the browser's processes, in megabytes: canvases and decoded pictures don't lie in the script's heap. */
export async function browserMemory(browser: Browser, session: CDPSession): Promise<number> {
  await session.send('HeapProfiler.collectGarbage');
  await sleep(500);
  const whole = await browser.newBrowserCDPSession();
  const { processInfo } = await whole.send('SystemInfo.getProcessInfo');
  await whole.detach();
  const sizes = processInfo.map(({ id }) => {
    const [, kilobytes] = /^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${id}/smaps_rollup`, 'utf8')) ?? [];
    return Number(kilobytes ?? 0) / 1024;
  });
  return Math.round(sizes.reduce((sum, size) => sum + size, 0));
}

interface Flick {
  x?: number;
  y?: number;
  /** How long the thumb takes for its way, and how long the list may glide. */
  time?: number;
  rest?: number;
}

/**
 * A thumb that flicks a list, which then glides on. A wheel won't do: each of its frames pays for a mouse that no phone has.
 * Up is a negative way.
 */
export async function flick(
  session: CDPSession,
  way = -500,
  { x = 200, y = way < 0 ? 750 : 250, time = 130, rest = 700 }: Flick = {},
): Promise<void> {
  const stepTime = 11;
  const steps = Math.round(time / stepTime);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', [{ x, y }]);
  const begin = performance.now();
  const moves: Promise<unknown>[] = [];
  for (let step = 1; step <= steps; step++) {
    await sleep(begin + step * stepTime - performance.now());
    // The thumb doesn't wait for a page that is slow to answer.
    moves.push(touch('touchMove', [{ x, y: y + (way * step) / steps }]));
  }
  await Promise.all([...moves, touch('touchEnd', [])]);
  await sleep(rest);
}
