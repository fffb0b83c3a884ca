import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { choosePhoto, startTemplate } from '../../tests/e2e/app.ts';
import type { Bench } from './run.ts';

/** From the last tap before a draw to its ring, with a photo as phones take them. */
export default async function measure({ openPage, address, print }: Bench): Promise<void> {
  const noise = { type: 'gaussian', mean: 128, sigma: 30 } as const;
  const buffer = await sharp({ create: { width: 4000, height: 3000, channels: 3, background: '#888888', noise } })
    .jpeg({ quality: 90 })
    .toBuffer();
  const photo = { name: 'photo.jpg', mimeType: 'image/jpeg', buffer };
  for (const slowdown of [1, 4]) {
    const { page, context } = await openPage(slowdown);
    await page.goto(address);
    await startTemplate(page, 'Northern Lights');
    await choosePhoto(page, photo);
    await page.getByRole('button', { name: 'Generate' }).tap({ timeout: 60_000 });
    const time = timeToRing(page);
    await page.getByRole('button', { name: 'Got it' }).tap();
    const own = await ownTime(page, photo);
    const what = slowdown === 1 ? '12 megapixels' : `… the processor slowed ${slowdown} times`;
    print(
      `${what}: from the tap to the ring; the browser's own part (at most 500 ms less)`,
      `${await time}; ${own} ms`,
    );
    await context.close();
  }
}

const timeToRing = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const tap = await new Promise<number>((resolve) => {
      addEventListener('click', () => resolve(performance.now()), { capture: true, once: true });
    });
    while (!document.querySelector('[role="progressbar"]')) await new Promise(requestAnimationFrame);
    return Math.round(performance.now() - tap);
  });

/** What it takes to decode, scale and encode the photo, and nothing else. */
async function ownTime(page: Page, photo: { name: string; mimeType: string; buffer: Buffer }): Promise<number> {
  await page.getByRole('progressbar').first().waitFor();
  await page.waitForTimeout(1500);
  await page.evaluate(() => {
    const input = Object.assign(document.createElement('input'), { type: 'file', id: 'own' });
    document.body.append(input);
  });
  await page.setInputFiles('#own', photo);
  return page.evaluate(async () => {
    const file = (document.querySelector('#own') as HTMLInputElement).files?.[0] as File;
    const start = performance.now();
    const picture = await createImageBitmap(file);
    const canvas = new OffscreenCanvas(768, 1024);
    canvas.getContext('2d')?.drawImage(picture, 875, 0, 2250, 3000, 0, 0, 768, 1024);
    await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
    return Math.round(performance.now() - start);
  });
}
