import { readFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser, CDPSession, Page } from '@playwright/test';

/** Notes the time between a page's frames, if wanted only while it scrolls. Gives those since the last question, in milliseconds. */
export async function noteFrames(page: Page, onlyScrolling = false): Promise<() => Promise<number[]>> {
  await page.evaluate((onlyScrolling) => {
    const frames: number[] = [];
    let last = performance.now();
    let isMoving = false;
    const move = () => {
      isMoving = true;
    };
    document.addEventListener('scroll', move, { capture: true, passive: true });
    requestAnimationFrame(function note(now) {
      if (isMoving || !onlyScrolling) frames.push(now - last);
      isMoving = false;
      last = now;
      requestAnimationFrame(note);
    });
    Object.assign(window, { frames });
  }, onlyScrolling);
  return () => page.evaluate(() => (window as unknown as { frames: number[] }).frames.splice(0));
}

/** The same on a page of plain boxes, which takes the place of the app: what this machine can do at best. */
export async function noteBareFrames(page: Page, row: 'row' | 'column', onlyScrolling = false) {
  const box = '<p style="flex:none;width:300px;height:300px;margin:9px;background:#333"></p>';
  await page.setContent(`<body style="display:flex;flex-flow:${row};overflow:auto;background:#000">${box.repeat(100)}`);
  return noteFrames(page, onlyScrolling);
}

/** How many of 100 frames come in time. Those that a bare page loses in the same run are left out: they are not the app's. */
export function shareInTime(frames: readonly number[], bare: readonly number[], limit = 25): string {
  const lost = (times: readonly number[]) => (100 * times.filter((time) => time > limit).length) / times.length;
  const share = 100 - Math.max(0, lost(frames) - lost(bare));
  return `${share.toFixed(1)} % (a bare page has lost ${lost(bare).toFixed(1)} %)`;
}

/** How much of a core a page's script takes for ten seconds. What else the machine does doesn't count. */
export async function scriptShare(page: Page): Promise<string> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const read = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? Number.NaN;
  };
  await page.waitForTimeout(3000);
  const before = await read();
  await page.waitForTimeout(10_000);
  const share = ((await read()) - before) * 10;
  await session.detach();
  return `${share.toFixed(2)} %`;
}

/** What a page's script holds. */
export async function pageMemory(session: CDPSession): Promise<string> {
  await session.send('HeapProfiler.collectGarbage');
  const { nodes } = await session.send('Memory.getDOMCounters');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  return `${(usedSize / 2 ** 20).toFixed(1)} MB, ${nodes} nodes`;
}

/**
 * Of all the browser's processes, in megabytes: canvases and decoded pictures don't lie in the script's heap. What the
 * browser keeps only until memory gets short doesn't count.
 */
export async function browserMemory(browser: Browser, session: CDPSession): Promise<number> {
  await session.send('HeapProfiler.collectGarbage');
  await session.send('Memory.simulatePressureNotification', { level: 'critical' });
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
  /** To the left or right, in place of up or down. */
  isAside?: boolean;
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
  { isAside = false, x = isAside ? 200 - way / 2 : 200, y = way < 0 ? 750 : 250, time = 130, rest = 700 }: Flick = {},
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
    const by = (way * step) / steps;
    moves.push(touch('touchMove', [isAside ? { x: x + by, y } : { x, y: y + by }]));
  }
  await Promise.all([...moves, touch('touchEnd', [])]);
  await sleep(rest);
}
