import type { CDPSession, Page } from '@playwright/test';
import sharp from 'sharp';
import { choosePhoto, openQuickFixes } from '../../tests/e2e/app.ts';
import { browserMemory } from './measures.ts';
import type { Bench } from './run.ts';

const steps = 20;

/**
 * As many pixels as phones take, but a small file: the browser's tools keep all that is sent, and it would count as the
 * app's memory. The colour of its middle tells one photo from another.
 */
async function photoOf(hue: number): Promise<Buffer> {
  const size = { width: 4000, height: 3000 };
  const noise = { type: 'gaussian', mean: 128, sigma: 1 } as const;
  const middle = await sharp({ create: { width: 800, height: 800, channels: 3, background: `hsl(${hue}, 100%, 50%)` } })
    .png()
    .toBuffer();
  return sharp({ create: { ...size, channels: 3, background: '#888888', noise } })
    .composite([{ input: middle }])
    .jpeg({ quality: 60 })
    .toBuffer();
}

/** One thing after another is taken out of a photo of 12 megapixels, which its own card doesn't make smaller. */
export default async function measure({ browser, openPage, address, print }: Bench): Promise<void> {
  const photos = await Promise.all(Array.from({ length: steps + 1 }, (_, step) => photoOf(step * 17)));
  const { page, context } = await openPage();
  const session = await context.newCDPSession(page);
  await page.route('**/steps/*.jpg', (route) => {
    const step = Number(/(\d+)\.jpg/.exec(route.request().url())?.[1]);
    return route.fulfill({ contentType: 'image/jpeg', body: photos[step] ?? '' });
  });
  const jobs = Array.from({ length: steps }, (_, step) => ({
    kind: 'draw',
    steps: [{ status: 'SUCCEED', generated_image_addresses: [`${address}/steps/${step + 1}.jpg`] }],
  }));
  await page.request.post(`${address}/__control/jobs`, { data: jobs });
  await openRemoval(page, address, photos[0] as Buffer);

  const slowDown = (rate: number) => session.send('Emulation.setCPUThrottlingRate', { rate });
  const memory: number[] = [];
  for (let step = 1; step <= steps; step++) {
    await paint(page, session);
    if (step === 1) {
      await slowDown(4);
      print(
        'processor slowed 4 times: from "Remove" to its ring (150 ms)',
        `${(await timeToRing(page)).toFixed(0)} ms`,
      );
      await slowDown(1);
    } else await page.getByRole('button', { name: 'Remove' }).click();
    await page.getByRole('button', { name: 'Compare' }).waitFor({ timeout: 60_000 });
    await page.waitForTimeout(1000);
    if (step === 3 || step === steps) memory.push(await browserMemory(browser, session));
  }
  print(`memory after the third and the ${steps}th step (at most 10 % more)`, `${memory.join(', ')} MB`);

  await slowDown(4);
  const times: number[] = [];
  for (const name of [...Array(8).fill('Undo'), ...Array(8).fill('Redo')]) times.push(await timeOfStep(page, name));
  times.sort((a, b) => a - b);
  print(
    'processor slowed 4 times: a step back or forth (300 ms), half of them; the longest',
    [times[times.length / 2]?.toFixed(0), times.at(-1)?.toFixed(0)].join('; '),
  );
  await context.close();
}

async function openRemoval(page: Page, address: string, buffer: Buffer): Promise<void> {
  await page.goto(address);
  await openQuickFixes(page);
  // A tap while the page slides in would count as its second.
  await page.waitForTimeout(1000);
  await page.getByRole('button', { name: 'Remove Objects AI Editor' }).tap();
  await choosePhoto(page, { name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
  await page.getByRole('button', { name: 'Remove' }).waitFor({ timeout: 60_000 });
  await page.waitForTimeout(2000);
}

/** Until the photo is there to take the stroke. */
async function paint(page: Page, session: CDPSession): Promise<void> {
  const remove = page.getByRole('button', { name: 'Remove' });
  while (await remove.isDisabled()) {
    await drawLine(session);
    await page.waitForTimeout(300);
  }
}

async function drawLine(session: CDPSession): Promise<void> {
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 350 }] });
  await touch('touchStart', 100);
  for (let x = 110; x < 300; x += 10) await touch('touchMove', x);
  await touch('touchEnd');
}

const timeToRing = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Remove');
    const begin = performance.now();
    button?.click();
    while (!document.querySelector('[role="progressbar"]')) await new Promise(requestAnimationFrame);
    await new Promise(requestAnimationFrame);
    return performance.now() - begin;
  });

/** Until another colour stands in the middle of the photo. */
async function timeOfStep(page: Page, name: string): Promise<number> {
  const time = await page.evaluate(async (label) => {
    const canvas = document.querySelector('canvas[aria-label]') as HTMLCanvasElement;
    const colour = () => {
      const { width, height } = canvas;
      const [r = 0, g = 0, b = 0] = canvas.getContext('2d')?.getImageData(width / 2, height / 2, 1, 1).data ?? [];
      return [r, g, b].map((part) => Math.round(part / 16)).join();
    };
    const before = colour();
    const begin = performance.now();
    (document.querySelector(`button[aria-label="${label}"]`) as HTMLButtonElement).click();
    while (colour() === before && performance.now() - begin < 5000) await new Promise(requestAnimationFrame);
    return performance.now() - begin;
  }, name);
  await page.waitForTimeout(1000);
  return time;
}
