import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { button, startTemplate } from '../../tests/e2e/app.ts';
import { browserMemory, flick, noteBareFrames, noteFrames, shareInTime } from './measures.ts';
import type { Bench } from './run.ts';

/** What becomes of finished pictures: large copies, clips, and the list of those that were saved. */
export default async function measure(bench: Bench): Promise<void> {
  await measureCopyAndClip(bench);
  await measureList(bench);
}

/** Goes the user's way from the home page to four pictures, which are the photo itself. */
export async function openResults(page: Page, address: string): Promise<void> {
  await page.request.post(`${address}/__control/speed`, { data: { factor: 10_000 } });
  await page.goto(address);
  await startTemplate(page, 'Golden Hour');
  await button(page, 'Demo').first().waitFor();
  // The sheet is still sliding in.
  await page.waitForTimeout(1000);
  await button(page, 'Demo').first().tap();
  await button(page, 'Generate').tap();
  await button(page, 'Got it').tap();
  await button(page, 'HD').waitFor({ timeout: 60_000 });
}

async function measureCopyAndClip({ openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await openResults(page, address);
  const noise = { type: 'gaussian', mean: 128, sigma: 30 } as const;
  const create = { width: 3000, height: 4000, channels: 3, background: '#808080', noise } as const;
  const body = await sharp({ create }).jpeg({ quality: 92 }).toBuffer();
  await page.route('**/large.jpg', (route) => route.fulfill({ body, contentType: 'image/jpeg' }));
  const steps = [{ status: 'SUCCEED', generated_image_address: `${address}/media/large.jpg` }];
  await page.request.post(`${address}/__control/jobs`, { data: { kind: 'draw', steps } });
  await button(page, 'HD').tap();
  await page.waitForTimeout(1000);
  await button(page, 'Try it now').tap();
  const [sharpAfter, decoding] = await page.evaluate(async () => {
    const ring = () => Number(document.querySelector('[role="progressbar"]')?.getAttribute('aria-valuenow') ?? -1);
    while (ring() < 0) await new Promise(requestAnimationFrame);
    while (ring() >= 0 && ring() < 100) await new Promise(requestAnimationFrame);
    const full = performance.now();
    const isSharp = () => {
      const picture = document.querySelector('[data-scrolls] > div > div:not([inert])');
      return picture?.lastElementChild && getComputedStyle(picture.lastElementChild).visibility === 'hidden';
    };
    while (!isSharp()) await new Promise(requestAnimationFrame);
    const time = performance.now() - full;
    const file = await (await fetch('/media/large.jpg')).blob();
    const begin = performance.now();
    (await createImageBitmap(file)).close();
    return [time, performance.now() - begin];
  });
  print('a copy of 12 megapixels: from the full ring to the sharp picture', `${sharpAfter.toFixed(0)} ms`);
  print('… the browser alone needs for decoding (and 200 ms more are allowed)', `${decoding.toFixed(0)} ms`);

  const dialog = page.getByRole('dialog');
  const times: number[] = [];
  for (const place of [0, 2]) {
    await page
      .getByRole('button', { name: /^Golden Hour \d$/ })
      .nth(place)
      .tap();
    await page.waitForTimeout(500);
    await button(page, 'Share').tap();
    const begin = performance.now();
    await dialog.getByRole('button', { name: 'TikTok' }).waitFor({ timeout: 120_000 });
    times.push((performance.now() - begin) / 1000);
    await dialog.getByRole('button', { name: 'Back' }).tap();
    await page.waitForTimeout(500);
  }
  const [first = 0, second = 0] = times;
  print('a clip from photo to picture, FFmpeg running already (12 s)', `${second.toFixed(1)} s`);
  print('… the first one, for which FFmpeg is fetched and started', `${first.toFixed(1)} s`);
  await context.close();
}

const photos = 300;

/** Writes the library's files as it would have done itself, with the copies that the list shows. */
async function fillLibrary(page: Page): Promise<void> {
  await page.evaluate(async (count) => {
    const root = await navigator.storage.getDirectory();
    const folderOf = async (...names: string[]) => {
      let folder = root;
      for (const name of names) folder = await folder.getDirectoryHandle(name, { create: true });
      return folder;
    };
    const write = async (folder: FileSystemDirectoryHandle, name: string, content: Blob | string) => {
      const writer = await (await folder.getFileHandle(name, { create: true })).createWritable();
      await writer.write(content);
      await writer.close();
    };
    const [library, tiles] = [await folderOf('data', 'photos'), await folderOf('data', '.gallery', 'saved')];
    const names = ['northern-lights', 'woodblock', 'old-master', 'golden-hour', 'film-noir', 'watercolor'];
    const covers = await Promise.all(
      names.map(async (name) => {
        const cover = await createImageBitmap(await (await fetch(`/media/covers/${name}.webp`)).blob());
        const canvas = new OffscreenCanvas(560, 747);
        canvas.getContext('2d')?.drawImage(cover, 0, 0, 560, 747);
        return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.85 });
      }),
    );
    const rows: unknown[] = [];
    for (let place = 0; place < count; place++) {
      const id = String(1_700_000_000_000 + place);
      await write(tiles, `${id}.jpg`, covers[place % covers.length] as Blob);
      rows.push([id, 768, place % 3 ? 1024 : 768, 'VexaAI', place, place]);
    }
    await write(library, 'index.json', JSON.stringify(rows));
  }, photos);
}

async function measureList({ browser, openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage(4);
  await page.goto(`${address}/assets/app.webmanifest`);
  await fillLibrary(page);
  await page.goto(address);
  await page.getByRole('tab', { name: 'Asset' }).waitFor();
  await page.waitForTimeout(3000);
  const first = await page.getByRole('tab', { name: 'Asset' }).evaluate(async (tab: HTMLElement) => {
    const begin = performance.now();
    tab.click();
    const rows = () =>
      [...document.querySelectorAll<HTMLImageElement>('button[aria-label="Creation"] img')].slice(0, 4);
    while (!rows()[3]?.getClientRects().length) await new Promise(requestAnimationFrame);
    await Promise.all(rows().map((image) => image.decode()));
    await new Promise(requestAnimationFrame);
    return performance.now() - begin;
  });
  print(`${photos} saved photos, processor slowed 4 times: the first rows (300 ms)`, `${first.toFixed(0)} ms`);

  const session = await context.newCDPSession(page);
  const framesSince = await noteFrames(page);
  const memory: number[] = [];
  for (let round = 1; round <= 3; round++) {
    for (const way of [-600, 600]) for (let turn = 0; turn < 30; turn++) await flick(session, way, { rest: 500 });
    memory.push(await browserMemory(browser, session));
  }
  const frames = await framesSince();
  print('… memory after each time down and up (the same)', `${memory.join(', ')} MB`);
  const bareFramesSince = await noteBareFrames(page, 'column');
  for (const way of [-600, 600]) for (let turn = 0; turn < 15; turn++) await flick(session, way, { rest: 500 });
  print('… frames within 25 ms while scrolling (95 %)', shareInTime(frames, await bareFramesSince()));
  await context.close();
}
