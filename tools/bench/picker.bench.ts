import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { build, preview } from 'vite';
import { flick, noteFrames, pageMemory } from './measures.ts';
import type { Bench } from './run.ts';

const photos = 10_000;

/** The photo picker over a full library. */
export default async function measure({ openPage, print }: Bench): Promise<void> {
  const outDir = mkdtempSync(join(tmpdir(), 'picker-'));
  await build({ logLevel: 'error', build: { outDir, rolldownOptions: { input: ['index.html', 'dev/media.html'] } } });
  const server = await preview({ build: { outDir }, preview: { port: 0 } });
  const address = server.resolvedUrls?.local[0] ?? '';
  const { page, context } = await openPage(4);
  try {
    await page.goto(`${address}assets/app.webmanifest`);
    await fillLibrary(page);
    await page.goto(`${address}dev/media.html?section=picker`);
    await measureOpening(page, print);
    await measureScrolling(page, print);
  } finally {
    await context.close();
    await server.close();
    rmSync(outDir, { recursive: true });
  }
}

/** Writes the library's files as it would have done itself, but the photos, which nobody looks at here. */
async function fillLibrary(page: Page): Promise<void> {
  await page.evaluate(async (count) => {
    const canvas = new OffscreenCanvas(200, 200);
    const context = canvas.getContext('2d');
    const root = await navigator.storage.getDirectory();
    const data = await root.getDirectoryHandle('data', { create: true });
    const library = await data.getDirectoryHandle('photos', { create: true });
    const tiles = await library.getDirectoryHandle('.tiles', { create: true });
    const write = async (folder: FileSystemDirectoryHandle, name: string, content: Blob | string) => {
      const writer = await (await folder.getFileHandle(name, { create: true })).createWritable();
      await writer.write(content);
      await writer.close();
    };
    const ids = Array.from({ length: count }, (_, place) => String(1_700_000_000_000 + place));
    const pictures: Blob[] = [];
    for (let hue = 0; hue < 360; hue += 6) {
      const colors = context?.createLinearGradient(0, 0, 200, 200);
      colors?.addColorStop(0, `hsl(${hue} 80% 60%)`);
      colors?.addColorStop(1, `hsl(${hue + 90} 80% 20%)`);
      if (context && colors) context.fillStyle = colors;
      context?.fillRect(0, 0, 200, 200);
      pictures.push(await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.85 }));
    }
    for (let from = 0; from < count; from += 200) {
      const batch = ids.slice(from, from + 200);
      await Promise.all(batch.map((id, place) => write(tiles, id, pictures[place % pictures.length] as Blob)));
    }
    const index = ids.map((id, place) => [id, 4000, 3000, `Album ${place % 20}`, place, place]);
    await write(library, 'index.json', JSON.stringify(index));
  }, photos);
}

async function measureOpening(page: Page, print: Bench['print']): Promise<void> {
  const opener = page.getByRole('button', { name: 'Any photo' });
  const times: string[] = [];
  for (let round = 0; round < 5; round++) {
    await page.waitForTimeout(1500);
    const [rows, sheet] = await opener.evaluate(async (button: HTMLElement) => {
      const probe = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });
      // The second photo of a sheet of twelve; the first place may hold a button.
      const isDrawn = (photos: HTMLCanvasElement) => {
        if (photos.width < 800) return false;
        probe?.drawImage(photos, 300, 100, 1, 1, 0, 0, 1, 1);
        return probe?.getImageData(0, 0, 1, 1).data[3] === 255;
      };
      const begin = performance.now();
      button.click();
      let rowsAt = 0;
      for (;;) {
        await new Promise(requestAnimationFrame);
        const dialog = document.querySelector('[role="dialog"]');
        if (!rowsAt && [...(dialog?.querySelectorAll('canvas') ?? [])].some(isDrawn))
          rowsAt = performance.now() - begin;
        const isMoving = !dialog || dialog.getAnimations().some(({ playState }) => playState === 'running');
        if (rowsAt && !isMoving) return [rowsAt, performance.now() - begin];
      }
    });
    times.push(`${rows?.toFixed(0)} of ${sheet?.toFixed(0)}`);
    if (round < 4) await page.keyboard.press('Escape');
  }
  print(
    '10,000 photos, processor slowed 4 times: rows stand, of the time until the sheet does',
    `${times.join(', ')} ms`,
  );
}

async function measureScrolling(page: Page, print: Bench['print']): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const before = await pageMemory(session);
  // So long at least a thumb that has tapped needs until it scrolls.
  await page.waitForTimeout(300);
  const framesSince = await noteFrames(page);
  for (let round = 0; round < 12; round++) await flick(session);
  const frames = (await framesSince()).sort((a, b) => b - a);
  const slow = frames.filter((time) => time > 50).length;
  const longest = frames.slice(0, 3).map((time) => time.toFixed(0));
  const passed = await page.evaluate(() =>
    Math.max(...[...document.querySelectorAll('[data-scrolls]')].map((list) => list.scrollTop / list.scrollHeight)),
  );
  print(
    `… scrolled through ${Math.round(passed * photos)}: longest frames (50 ms)`,
    `${longest} ms, ${slow} of ${frames.length} over 50`,
  );
  print('… memory before and after (the same)', `${before}; ${await pageMemory(session)}`);
}
