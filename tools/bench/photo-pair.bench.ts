import type * as CropViewModule from '../../src/editor/crop/crop-view.ts';
import type * as PairModule from '../../src/features/video/photos/pair.ts';
import type * as InPage from './in-page.ts';
import type { Bench } from './run.ts';

/** Two photos of 12 megapixels, from the tap to both files of their clip, beside what the browser needs for the codecs alone. */
export default async function measure({ openModules, print }: Bench): Promise<void> {
  const { page, context } = await openModules();
  const [app, codecs] = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { CropView } = await load<typeof CropViewModule>('/src/editor/crop/crop-view.ts');
    const { writePair } = await load<typeof PairModule>('/src/features/video/photos/pair.ts');
    const { compare, makePhoto } = await load<typeof InPage>('/tools/bench/in-page.ts');

    const { canvas: whole, photo } = await makePhoto();
    const views = [new CropView(), new CropView()] as const;
    for (const view of views) {
      const canvas = document.body.appendChild(document.createElement('canvas'));
      canvas.style.cssText = 'width: 196px; height: 242px';
      view.canvas.attach(canvas);
      await view.show(photo);
    }
    const results = [new OffscreenCanvas(1658, 1024), new OffscreenCanvas(1280, 960)];
    for (const canvas of results) canvas.getContext('2d')?.drawImage(whole, 0, 0, canvas.width, canvas.height);

    let stamp = 0;
    const inApp = async () => void (await writePair(...views, ++stamp));
    const inBrowser = async () => {
      for (const _ of views) (await createImageBitmap(photo)).close();
      for (const canvas of results) await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
    };
    return compare(inApp, inBrowser);
  });
  print('two photos of 12 megapixels from the tap to both files (ms)', app.toFixed(0));
  print('… times what the browser needs to decode and encode (1.3)', (app / codecs).toFixed(2));
  await context.close();
}
