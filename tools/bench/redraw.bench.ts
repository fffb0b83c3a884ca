import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { runFfmpeg } from '../../server/clips/ffmpeg.ts';
import { presetButton } from '../../tests/e2e/app.ts';
import { browserMemory, noteBareFrames, noteFrames, shareInTime } from './measures.ts';
import type { Bench } from './run.ts';

/** The page on which a part of a clip is chosen, with a minute of 1080p. */
export default async function measure({ browser, openPage, address, print }: Bench): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'));
  const clip = join(folder, 'clip.mp4');
  const picture = ['-f', 'lavfi', '-i', 'testsrc2=size=1920x1080:rate=30', '-t', '10'];
  await runFfmpeg(folder, [...picture, '-preset', 'veryfast', '-pix_fmt', 'yuv420p', 'part.mp4']);
  await runFfmpeg(folder, ['-stream_loop', '5', '-i', 'part.mp4', '-c', 'copy', 'clip.mp4']);
  try {
    const { page, context } = await openPage();
    await page.goto(address);
    await page.getByRole('button', { name: 'Comic Film' }).first().tap();
    await open(page, clip);
    const [own, bare] = await timeOfFrames(page, clip);
    print("The strip's frames in sight: times bare seeks and reads (at most 1.3)", (own / bare).toFixed(2));
    for (const readIn of [5000, 2000]) {
      await page.waitForTimeout(readIn);
      await page.getByRole('button', { name: 'Tap anywhere to continue' }).tap();
    }
    await page.getByRole('dialog').waitFor({ state: 'detached' });

    const session = await context.newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    const framesSince = await noteFrames(page);
    const place = await page.locator('[data-edge=end]').boundingBox();
    const moves: { what: string; frames: number[] }[] = [];
    const [x, y] = [(place?.x ?? 0) + 8, (place?.y ?? 0) + 28];
    for (const [what, from, way] of [
      ['dragging an edge', x, -60],
      ['scrolling the strip', 330, -240],
    ] as const) {
      await framesSince();
      for (let round = 0; round < 4; round++) await drag(page, from, y, round % 2 ? -way : way);
      moves.push({ what, frames: await framesSince() });
      await page.waitForTimeout(500);
    }
    await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });

    const sizes: number[] = [];
    // The browser itself keeps what it has read of clips, up to a limit that is reached after a dozen visits.
    for (let visit = 1; visit <= 25; visit++) {
      await page.getByRole('banner').getByRole('button', { name: 'Back' }).tap();
      await page.waitForTimeout(600);
      if (visit === 15 || visit === 25) sizes.push(await browserMemory(browser, session));
      if (visit < 25) await open(page, clip);
    }
    print('Memory after the page was left 15 and 25 times, in MB (at most 10 % more)', sizes.join(', '));

    await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    const bareFramesSince = await noteBareFrames(page, 'row');
    for (let round = 0; round < 4; round++) await drag(page, 330, y, round % 2 ? 240 : -240);
    const bareFrames = await bareFramesSince();
    for (const { what, frames } of moves) {
      print(`… processor slowed 4 times, ${what}: frames within 25 ms (95 %)`, shareInTime(frames, bareFrames));
    }
    await context.close();
  } finally {
    rmSync(folder, { recursive: true });
  }
}

async function open(page: Page, clip: string): Promise<void> {
  const asked = page.waitForEvent('filechooser');
  await presetButton(page).tap();
  await (await asked).setFiles(clip);
  await page.locator('[data-edge=end]').waitFor();
}

/** A finger there and back, as fast as a hand. */
async function drag(page: Page, x: number, y: number, way: number): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', [{ x, y }]);
  for (let step = 1; step <= 30; step++) {
    await touch('touchMove', [{ x: x + (way * step) / 30, y }]);
    await page.waitForTimeout(12);
  }
  await touch('touchEnd', []);
  await page.waitForTimeout(600);
  await session.detach();
}

/** Until all tiles have their picture, and what a player alone needs for as many. */
async function timeOfFrames(page: Page, clip: string): Promise<[own: number, bare: number]> {
  const own = await page.evaluate(async () => {
    const start = performance.now();
    const row = document.querySelector('[data-edge=end]')?.parentElement?.querySelector('[data-scrolls]');
    const tiles = () => row?.firstElementChild?.children.length ?? 0;
    while (!tiles() || (row?.querySelectorAll('canvas').length ?? 0) < tiles())
      await new Promise(requestAnimationFrame);
    return { time: performance.now() - start, count: tiles() };
  });
  await page.evaluate(() => {
    document.body.append(Object.assign(document.createElement('input'), { type: 'file', id: 'own' }));
  });
  await page.setInputFiles('#own', clip);
  const bare = await page.evaluate(async (count) => {
    const file = (document.querySelector('#own') as HTMLInputElement).files?.[0] as File;
    const start = performance.now();
    const video = Object.assign(document.createElement('video'), { muted: true, preload: 'auto' });
    video.src = URL.createObjectURL(file);
    await new Promise((resolve) => video.addEventListener('loadeddata', resolve, { once: true }));
    for (let index = 0; index < count; index++) {
      video.currentTime = (index + 0.5) * 3;
      await new Promise((resolve) => video.addEventListener('seeked', resolve, { once: true }));
      (await createImageBitmap(video, { resizeWidth: 160, resizeHeight: 90 })).close();
    }
    return performance.now() - start;
  }, own.count);
  return [own.time, bare];
}
