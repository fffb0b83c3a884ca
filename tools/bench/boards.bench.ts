import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { CDPSession, Page } from '@playwright/test';
import { build, preview } from 'vite';
import type * as TouchUpModule from '../../src/editor/boards/touch-up.ts';
import type * as FilesModule from '../../src/platform/files.ts';
import type * as PicturesModule from '../../src/platform/pictures.ts';
import type * as InPage from './in-page.ts';
import { browserMemory, noteFrames } from './measures.ts';
import type { Bench } from './run.ts';

const strokes = 50;

/** Touch-up of a photo of 12 megapixels. */
export default async function measure(bench: Bench): Promise<void> {
  const outDir = mkdtempSync(join(tmpdir(), 'boards-'));
  await build({ logLevel: 'error', build: { outDir, rolldownOptions: { input: 'dev/canvas.html' } } });
  const server = await preview({ build: { outDir }, preview: { port: 0 } });
  const addressOf = (section: string) =>
    `${server.resolvedUrls?.local[0]}dev/canvas.html?section=${section}&photo=grid 4000 x 3000`;
  try {
    await measureStroke(bench, addressOf('touch-up'));
    await measurePainting(bench, addressOf);
    await measureUndo(bench, addressOf('touch-up'));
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

/** A finger that goes round and round for some seconds. */
async function drawOn({ page, context, session }: Awaited<ReturnType<typeof openBoard>>, seconds: number) {
  await page.evaluate(() => {
    const answers: number[] = [];
    document.querySelector('canvas[aria-label]')?.addEventListener('pointermove', ({ timeStamp }) => {
      requestAnimationFrame(() => {
        let isNoted = false;
        const note = () => {
          if (!isNoted) answers.push(performance.now() - timeStamp);
          isNoted = true;
        };
        // A message comes when the frame is drawn, but has to wait while frames follow upon each other.
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = note;
        port2.postMessage(undefined);
        requestAnimationFrame(note);
      });
    });
    Object.assign(window, { answers });
  });
  const framesSince = await noteFrames(page);
  await drawRounds(page, session, 1000 * seconds);
  const frames = await framesSince();
  const answers = await page.evaluate(() => (window as unknown as { answers: number[] }).answers);
  await context.close();
  return { frames, answers };
}

async function measureStroke(bench: Bench, address: string): Promise<void> {
  const { frames, answers } = await drawOn(await openBoard(bench, address, 4), 10);
  bench.print('a soft stroke of 10 s, processor slowed 4 times: frames a second (60)', (frames.length / 10).toFixed(0));
  bench.print('… 95 of 100 frames within (20 ms)', `${share(frames, 0.95).toFixed(1)} ms`);
  bench.print('… 95 of 100 touches drawn within (50 ms)', `${share(answers, 0.95).toFixed(1)} ms`);
}

/** The magic brush on a cut photo on which all is painted but the strokes, beside the board for masks. */
async function measurePainting(bench: Bench, addressOf: (section: string) => string): Promise<void> {
  const mask = await drawOn(await openBoard(bench, addressOf('mask-board'), 4), 5);
  const magic = await openBoard(bench, addressOf('magic'), 4);
  await magic.page.getByRole('checkbox', { name: 'cut' }).check();
  await magic.page.getByRole('button', { name: 'Invert' }).click();
  const { answers } = await drawOn(magic, 5);
  const ratio = share(answers, 0.5) / share(mask.answers, 0.5);
  bench.print('a stroke of the magic brush, times what one on a mask takes (1)', ratio.toFixed(2));
}

/** As a screen tells of a finger: 120 times a second, whether the page has answered or not. */
async function drawRounds(page: Page, session: CDPSession, time: number): Promise<void> {
  const box = await page.locator('canvas[aria-label]').boundingBox();
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', angle: number) => {
    const [x, y] = [206 + 150 * Math.cos(angle), (box?.y ?? 0) + 260 + 110 * Math.sin(angle * 1.3)];
    return session.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] });
  };
  await touch('touchStart', 0);
  const begin = performance.now();
  const moves: Promise<unknown>[] = [];
  for (let past = 0; past < time; past = performance.now() - begin) {
    moves.push(touch('touchMove', past / 250));
    await new Promise((resolve) => setTimeout(resolve, moves.length * (1000 / 120) - past));
  }
  await Promise.all(moves);
  await touch('touchEnd', 0);
}

async function measureUndo(bench: Bench, address: string): Promise<void> {
  const { page, context, session } = await openBoard(bench, address, 4);
  const empty = await browserMemory(bench.browser, session);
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
  const full = await browserMemory(bench.browser, session);
  bench.print(
    `${strokes} long strokes undone and redone: longest step (150 ms)`,
    `${share(times, 1 - 1e-9).toFixed(0)} ms`,
  );
  bench.print('… half of them within', `${share(times, 0.5).toFixed(0)} ms`);
  bench.print('… memory above the empty board (100 MB)', `${full - empty} MB`);
  await context.close();
}

/** From two files to the touched-up one, beside what the browser needs to open and write one of them. */
async function measureExport({ openModules, print }: Bench): Promise<void> {
  const { page, context } = await openModules();
  const [board, codecs] = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { newTouchUpBoard, exportBoardImage } = await load<typeof TouchUpModule>('/src/editor/boards/touch-up.ts');
    const { files } = await load<typeof FilesModule>('/src/platform/files.ts');
    const { pictures } = await load<typeof PicturesModule>('/src/platform/pictures.ts');
    const { compare, makePhoto } = await load<typeof InPage>('/tools/bench/in-page.ts');

    const { canvas, photo } = await makePhoto();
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
    return compare(inApp, inBrowser);
  });
  print('a touch-up of 12 megapixels with 5 long strokes written to its file (ms)', board.toFixed(0));
  print('… times what the browser needs to decode and encode one photo (2)', (board / codecs).toFixed(2));
  await context.close();
}
