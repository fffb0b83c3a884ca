import { readFileSync } from 'node:fs';
import type { Browser, Page } from '@playwright/test';
import type * as DirectoriesModule from '../../src/data/directories.ts';
import type * as EditorModule from '../../src/editor/crop/image-editor.ts';
import type * as PicturesModule from '../../src/platform/pictures.ts';
import type { Bench } from './run.ts';

/** The picture editor, with a photo of 12 megapixels. */
export default async function measure(bench: Bench): Promise<void> {
  await measureLatency(bench);
  await measureExport(bench);
  await measureMemory(bench);
}

async function openEditorPage({ openPage, sources }: Bench, slowdown?: number) {
  const { page, context } = await openPage(slowdown);
  await page.goto(`${await sources()}assets/app.webmanifest`);
  await page.evaluate(async () => {
    // Else the page is as wide as a desk's, with 6 times the pixels.
    document.head.innerHTML = '<meta name="viewport" content="width=device-width" />';
    const load = <T>(path: string) => import(path) as Promise<T>;
    await load('/@vite/client');
    const { initAppDirectories } = await load<typeof DirectoriesModule>('/src/data/directories.ts');
    const { ImageEditor } = await load<typeof EditorModule>('/src/editor/crop/image-editor.ts');
    const { pictures } = await load<typeof PicturesModule>('/src/platform/pictures.ts');
    await initAppDirectories();

    const whole = new OffscreenCanvas(4000, 3000);
    const drawing = whole.getContext('2d') as OffscreenCanvasRenderingContext2D;
    drawing.drawImage(await pictures.decode('assets/images/history_sample36.jpg'), 0, 0, 4000, 3000);
    const photo = await whole.convertToBlob({ type: 'image/jpeg', quality: 0.92 });
    whole.width = 0;

    const open = async (mode: 'crop' | 'doodle') => {
      const editor = new ImageEditor(photo, { mode });
      const canvas = document.body.appendChild(document.createElement('canvas'));
      canvas.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%';
      const leave = editor.attach(canvas);
      await new Promise<void>((resolve) => {
        editor.photo.subscribe(({ kind }) => kind === 'loaded' && resolve());
      });
      await new Promise((resolve) => setTimeout(resolve, 500));
      const close = () => {
        leave();
        editor.dispose();
        canvas.remove();
      };
      return { editor, close };
    };
    Object.assign(window, { bench: { open, pictures, photo } });
  });
  return { page, context };
}

/** What the page above has ready. */
declare const bench: {
  open(mode: 'crop' | 'doodle'): Promise<{ editor: EditorModule.ImageEditor; close(): void }>;
  pictures: typeof PicturesModule.pictures;
  photo: Blob;
};

async function measureLatency(tools: Bench): Promise<void> {
  const { page, context } = await openEditorPage(tools, 4);
  const session = await context.newCDPSession(page);
  for (const mode of ['doodle', 'crop'] as const) {
    const opened = await page.evaluateHandle(async (name) => {
      const waits: number[] = [];
      let oldest = 0;
      window.onpointermove = ({ timeStamp }) => {
        if (oldest) return;
        oldest = timeStamp;
        // Asked for after the canvas has asked for its frame, so it comes after that.
        requestAnimationFrame(() => {
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = () => {
            waits.push(performance.now() - oldest);
            oldest = 0;
          };
          port2.postMessage(undefined);
        });
      };
      return { waits, ...(await bench.open(name)) };
    }, mode);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', places: { x: number; y: number }[]) =>
      session.send('Input.dispatchTouchEvent', { type, touchPoints: places });
    await touch('touchStart', [{ x: 200, y: 300 }]);
    for (let step = 0; step < 400; step++) {
      const angle = step / 15;
      await touch('touchMove', [{ x: 200 + Math.sin(angle) * 150, y: 450 - Math.cos(angle * 1.3) * 150 }]);
      await page.waitForTimeout(8);
    }
    await touch('touchEnd', []);
    const waits = await opened.evaluate(({ waits: all, close }) => {
      close();
      return all.sort((a, b) => a - b);
    });
    const [middle, late] = [0.5, 0.95].map((part) => waits[Math.floor(waits.length * part)]?.toFixed(0));
    const what = mode === 'doodle' ? 'a doodle' : 'moving the photo';
    tools.print(`${what}, processor slowed 4 times: touch to drawn canvas, 95 of 100 (50 ms)`, `${late} (${middle})`);
  }
  await context.close();
}

async function measureExport(tools: Bench): Promise<void> {
  const { page, context } = await openEditorPage(tools);
  const [ours = 0, browsers = 0] = await page.evaluate(async () => {
    const { editor, close } = await bench.open('crop');
    const inApp = async () => {
      const result = await editor.exportEditorImage();
      await bench.pictures.writeJpeg(result, '/cache/bench.jpg' as never, 95);
      result.close();
    };
    const inBrowser = async () => {
      const picture = await createImageBitmap(bench.photo);
      const canvas = new OffscreenCanvas(picture.width, picture.height);
      canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(picture);
      await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 });
    };
    const times: [number[], number[]] = [[], []];
    for (let round = 0; round < 9; round++) {
      for (const [place, run] of [inApp, inBrowser].entries()) {
        const start = performance.now();
        await run();
        times[place]?.push(performance.now() - start);
      }
    }
    close();
    return times.map((all) => Math.min(...all));
  });
  tools.print('a cut of full size, written as a JPEG (ms)', ours.toFixed(0));
  tools.print('… times what the browser needs to decode and encode (1.2)', (ours / browsers).toFixed(2));
  await context.close();
}

async function measureMemory(tools: Bench): Promise<void> {
  const { page, context } = await openEditorPage(tools);
  const weights: number[] = [];
  for (let round = 0; round < 20; round++) {
    await page.evaluate(async () => {
      const { editor, close } = await bench.open('crop');
      (await editor.exportEditorImage()).close();
      close();
    });
    weights.push(await memoryOf(tools.browser, page));
  }
  const [third = 0, last = 0] = [weights[2], weights.at(-1)];
  tools.print('opened, exported and closed 20 times: memory after the third and last time (MB)', `${third}, ${last}`);
  tools.print('… the last beside the third (1.1)', (last / third).toFixed(2));
  await context.close();
}

/** Of all the browser's processes, in megabytes: canvases and decoded pictures don't lie in the script's heap. */
async function memoryOf(browser: Browser, page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('HeapProfiler.collectGarbage');
  await session.detach();
  await page.waitForTimeout(500);
  const whole = await browser.newBrowserCDPSession();
  const { processInfo } = await whole.send('SystemInfo.getProcessInfo');
  await whole.detach();
  const sizes = processInfo.map(({ id }) => {
    const [, kilobytes] = /^Pss:\s+(\d+)/m.exec(readFileSync(`/proc/${id}/smaps_rollup`, 'utf8')) ?? [];
    return Number(kilobytes) / 1024;
  });
  return Math.round(sizes.reduce((sum, size) => sum + size, 0));
}
