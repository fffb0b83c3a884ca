import type * as EditorModule from '../../src/editor/crop/image-editor.ts';
import type * as PicturesModule from '../../src/platform/pictures.ts';
import type * as InPage from './in-page.ts';
import { browserMemory } from './measures.ts';
import type { Bench } from './run.ts';

/** The picture editor, with a photo of 12 megapixels. */
export default async function measure(bench: Bench): Promise<void> {
  await measureLatency(bench);
  await measureExport(bench);
  await measureMemory(bench);
}

async function openEditorPage({ openModules }: Bench, slowdown?: number) {
  const { page, context } = await openModules(slowdown);
  await page.evaluate(async () => {
    // Else the page is as wide as a desk's, with 6 times the pixels.
    document.head.innerHTML = '<meta name="viewport" content="width=device-width" />';
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { ImageEditor } = await load<typeof EditorModule>('/src/editor/crop/image-editor.ts');
    const { pictures } = await load<typeof PicturesModule>('/src/platform/pictures.ts');
    const { compare, makePhoto } = await load<typeof InPage>('/tools/bench/in-page.ts');

    const { photo } = await makePhoto();
    const open = async (mode: 'crop' | 'doodle') => {
      const editor = new ImageEditor(photo, { mode });
      const place = document.body.appendChild(document.createElement('div'));
      place.style.cssText = 'position: fixed; inset: 0';
      const canvas = place.appendChild(document.createElement('canvas'));
      canvas.style.cssText = 'display: block; width: 100%; height: 100%';
      const leave = editor.attach(canvas);
      await new Promise<void>((resolve) => {
        editor.photo.subscribe(({ kind }) => kind === 'loaded' && resolve());
      });
      await new Promise((resolve) => setTimeout(resolve, 500));
      const close = () => {
        leave();
        editor.dispose();
        place.remove();
      };
      return { editor, close };
    };
    Object.assign(window, { bench: { open, pictures, photo, compare } });
  });
  return { page, context };
}

/** What the page above has ready. */
declare const bench: {
  open(mode: 'crop' | 'doodle'): Promise<{ editor: EditorModule.ImageEditor; close(): void }>;
  pictures: typeof PicturesModule.pictures;
  photo: Blob;
  compare: typeof InPage.compare;
};

async function measureLatency(tools: Bench): Promise<void> {
  const { page, context } = await openEditorPage(tools, 4);
  const session = await context.newCDPSession(page);
  // The photo, which lies down, begins 303 pixels below the top; so does its crop window.
  const drags = [
    { what: 'a doodle', mode: 'doodle', from: 450 },
    { what: 'moving the photo', mode: 'crop', from: 450 },
    { what: 'its crop window', mode: 'crop', from: 303 },
  ] as const;
  for (const { what, mode, from } of drags) {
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
    await touch('touchStart', [{ x: 200, y: from }]);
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
    tools.print(`${what}, processor slowed 4 times: touch to drawn canvas, 95 of 100 (50 ms)`, `${late} (${middle})`);
  }
  await context.close();
}

async function measureExport(tools: Bench): Promise<void> {
  const { page, context } = await openEditorPage(tools);
  const [ours, browsers] = await page.evaluate(async () => {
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
    const times = await bench.compare(inApp, inBrowser);
    close();
    return times;
  });
  tools.print('a cut of full size, written as a JPEG (ms)', ours.toFixed(0));
  tools.print('… times what the browser needs to decode and encode (1.2)', (ours / browsers).toFixed(2));
  await context.close();
}

async function measureMemory(tools: Bench): Promise<void> {
  const { page, context } = await openEditorPage(tools);
  const session = await context.newCDPSession(page);
  const weights: number[] = [];
  for (let round = 0; round < 20; round++) {
    await page.evaluate(async () => {
      const { editor, close } = await bench.open('crop');
      (await editor.exportEditorImage()).close();
      close();
    });
    weights.push(await browserMemory(tools.browser, session));
  }
  const [third = 0, last = 0] = [weights[2], weights.at(-1)];
  tools.print('opened, exported and closed 20 times: memory after the third and last time (MB)', `${third}, ${last}`);
  tools.print('… the last beside the third (1.1)', (last / third).toFixed(2));
  await context.close();
}
