import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { CDPSession, Page } from '@playwright/test';
import { build, preview } from 'vite';
import type * as TouchUpModule from '../../src/editor/boards/touch-up.ts';
import type * as FilesModule from '../../src/platform/files.ts';
import type * as PicturesModule from '../../src/platform/pictures.ts';
import type { Bench } from './run.ts';

const strokes = 50;

/** Touch-up of a photo of 12 megapixels. */
export default async function measure(bench: Bench): Promise<void> {
  const outDir = mkdtempSync(join(tmpdir(), 'boards-'));
  await build({ logLevel: 'error', build: { outDir, rolldownOptions: { input: 'dev/canvas.html' } } });
  const server = await preview({ build: { outDir }, preview: { port: 0 } });
  const address = `${server.resolvedUrls?.local[0]}dev/canvas.html?section=touch-up&photo=grid 4000 x 3000`;
  try {
    await measureStroke(bench, address);
    await measureUndo(bench, address);
    await measureExport(bench);
  } finally {
    await server.close();
    rmSync(outDir, { recursive: true });
  }
}

async function openBoard({ openPage }: Bench, address: string, slowdown: number) {
  const { page, context } = await openPage(slowdown);
  await page.goto(address);
  await page.getByRole('status', { name: 'state' }).filter({ hasText: 'loaded' }).waitFor();
  // What the trial page has left to do.
  await page.waitForTimeout(2000);
  return { page, context, session: await context.newCDPSession(page) };
}

const share = (times: number[], part: number) => times.sort((a, b) => a - b)[Math.floor(times.length * part)] ?? 0;

/** A finger that goes round and round for 10 seconds. */
async function measureStroke(bench: Bench, address: string): Promise<void> {
  const { page, context, session } = await openBoard(bench, address, 4);
  await page.evaluate(() => {
    const frames: number[] = [];
    const answers: number[] = [];
    let last = performance.now();
    const note = (now: number) => {
      frames.push(now - last);
      last = now;
      requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
    document.querySelector('canvas[aria-label]')?.addEventListener('pointermove', ({ timeStamp }) => {
      requestAnimationFrame(() => {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = () => answers.push(performance.now() - timeStamp);
        port2.postMessage(undefined);
      });
    });
    Object.assign(window, { frames, answers });
  });
  await drawRounds(page, session, 10_000);
  const { frames, answers } = await page.evaluate(() => {
    const { frames, answers } = window as unknown as { frames: number[]; answers: number[] };
    return { frames, answers };
  });
  bench.print('a soft stroke of 10 s, processor slowed 4 times: frames a second (60)', (frames.length / 10).toFixed(0));
  bench.print('… 95 of 100 frames within (20 ms)', `${share(frames, 0.95).toFixed(1)} ms`);
  bench.print('… 95 of 100 touches drawn within (50 ms)', `${share(answers, 0.95).toFixed(1)} ms`);
  await context.close();
}

async function drawRounds(page: Page, session: CDPSession, time: number): Promise<void> {
  const box = await page.locator('canvas[aria-label]').boundingBox();
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', angle: number) => {
    const [x, y] = [206 + 150 * Math.cos(angle), (box?.y ?? 0) + 260 + 110 * Math.sin(angle * 1.3)];
    return session.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] });
  };
  const begin = performance.now();
  await touch('touchStart', 0);
  await page.evaluate(() => Object.assign((window as unknown as { frames: number[] }).frames, { length: 0 }));
  for (let past = 0; past < time; past = performance.now() - begin) {
    await touch('touchMove', past / 250);
    await page.waitForTimeout(4);
  }
  await touch('touchEnd', 0);
}

/** What the browser's processes hold, in megabytes. */
async function weigh(bench: Bench): Promise<number> {
  const session = await bench.browser.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  await session.detach();
  const weights = processInfo.map(({ id }) => {
    const [, kilobytes = '0'] = /^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${id}/smaps_rollup`, 'utf8')) ?? [];
    return Number(kilobytes) / 1024;
  });
  return weights.reduce((sum, weight) => sum + weight, 0);
}

async function measureUndo(bench: Bench, address: string): Promise<void> {
  const { page, context, session } = await openBoard(bench, address, 4);
  await session.send('HeapProfiler.collectGarbage');
  const empty = await weigh(bench);
  const times = await page.evaluate(async (count) => {
    const canvas = document.querySelector('canvas[aria-label]') as HTMLCanvasElement;
    const box = canvas.getBoundingClientRect();
    const touch = (type: string, clientX: number, clientY: number) =>
      canvas.dispatchEvent(new PointerEvent(type, { isPrimary: true, pointerId: 1, clientX, clientY }));
    const shown = () =>
      new Promise<void>((resolve) => {
        requestAnimationFrame(() => {
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = () => resolve();
          port2.postMessage(undefined);
        });
      });
    for (let stroke = 0; stroke < count; stroke++) {
      for (let step = 0; step < 400; step++) {
        const angle = step / 20 + stroke;
        const [x, y] = [206 + 180 * Math.cos(angle), box.top + 260 + 140 * Math.sin(angle * 1.3)];
        touch(step ? 'pointermove' : 'pointerdown', x, y);
        if (step % 20 === 0) await shown();
      }
      touch('pointerup', 0, 0);
    }
    const button = (name: string) =>
      [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name);
    const times: number[] = [];
    for (let round = 0; round < 3; round++) {
      for (const name of ['Undo', 'Redo']) {
        for (let step = 0; step < count; step++) {
          const begin = performance.now();
          button(name)?.click();
          await shown();
          times.push(performance.now() - begin);
        }
      }
    }
    return times;
  }, strokes);
  await session.send('HeapProfiler.collectGarbage');
  bench.print(
    `${strokes} long strokes undone and redone: longest step (150 ms)`,
    `${share(times, 1 - 1e-9).toFixed(0)} ms`,
  );
  bench.print('… half of them within', `${share(times, 0.5).toFixed(0)} ms`);
  bench.print('… memory above the empty board (100 MB)', `${((await weigh(bench)) - empty).toFixed(0)} MB`);
  await context.close();
}

/** From two files to the touched-up one, beside what the browser needs to open and write one of them. */
async function measureExport({ openPage, sources, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await page.goto(`${await sources()}assets/app.webmanifest`);
  const [board = 0, codecs = 0] = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    await load('/@vite/client');
    const { newTouchUpBoard, exportBoardImage } = await load<typeof TouchUpModule>('/src/editor/boards/touch-up.ts');
    const { files } = await load<typeof FilesModule>('/src/platform/files.ts');
    const { pictures } = await load<typeof PicturesModule>('/src/platform/pictures.ts');

    const canvas = new OffscreenCanvas(4000, 3000);
    const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
    const sample = await (await fetch('/assets/images/history_sample36.jpg')).blob();
    context.drawImage(await createImageBitmap(sample), 0, 0, 4000, 3000);
    const grain = context.getImageData(0, 0, 4000, 3000);
    for (let i = 0; i < grain.data.length; i++) (grain.data[i] as number) += ((i * 7919) % 13) - 6;
    context.putImageData(grain, 0, 0);
    const photo = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.92 });
    await files.write('/cache/result.jpg', photo);

    const touchUp = newTouchUpBoard(photo, '/cache/result.jpg');
    const { strokes } = await touchUp.whenOpen();
    for (let row = 0; row < 5; row++) {
      const brush = { kind: 'soft', erases: false, width: 230, opacity: 0.4 } as const;
      strokes.start(brush, { x: 300, y: 400 + row * 500 }, { left: 0, top: 0, right: 4000, bottom: 3000 });
      for (let x = 400; x < 3700; x += 60) strokes.extend([{ x, y: 400 + row * 500 + Math.sin(x / 200) * 200 }]);
      strokes.end();
    }
    const inApp = async () => {
      const picture = await exportBoardImage(touchUp);
      await pictures.writeJpeg(picture, '/cache/touched-up.jpg', 90);
      picture.close();
    };
    const inBrowser = async () => {
      (await createImageBitmap(photo)).close();
      await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
    };
    const times: [number[], number[]] = [[], []];
    for (let round = 0; round < 9; round++) {
      for (const [place, run] of [inApp, inBrowser].entries()) {
        const start = performance.now();
        await run();
        times[place]?.push(performance.now() - start);
      }
    }
    return times.map((all) => Math.min(...all));
  });
  print('a touch-up of 12 megapixels with 5 long strokes written to its file (ms)', board.toFixed(0));
  print('… times what the browser needs to decode and encode one photo (2)', (board / codecs).toFixed(2));
  await context.close();
}
