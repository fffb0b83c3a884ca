import type * as ImportModule from '../../src/media/picker/import.ts';
import type * as PreparationsModule from '../../src/media/picker/preparations.ts';
import type * as InPage from './in-page.ts';
import type { Bench } from './run.ts';

/** From the tap on a photo of 12 megapixels to what a feature gets, beside what the browser needs for the codecs alone. */
export default async function measure({ openModules, print }: Bench): Promise<void> {
  const { page, context } = await openModules();
  const [app, codecs] = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { toPickerFile } = await load<typeof ImportModule>('/src/media/picker/import.ts');
    const { halfBodySize } = await load<typeof PreparationsModule>('/src/media/picker/preparations.ts');
    const { compare, makePhoto } = await load<typeof InPage>('/tools/bench/in-page.ts');

    const { canvas: whole, photo } = await makePhoto();
    const small = new OffscreenCanvas(1280, 960);
    small.getContext('2d')?.drawImage(whole, 0, 0, 1280, 960);

    const inApp = async () => {
      const picked = await toPickerFile(
        { kind: 'file', file: new File([photo], 'a.jpg') },
        AbortSignal.timeout(60_000),
      );
      if (picked) await Promise.all([halfBodySize.run(picked), picked.written]);
      picked?.image?.close();
    };
    const inBrowser = async () => {
      (await createImageBitmap(photo)).close();
      for (const canvas of [whole, small]) await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 });
    };
    return compare(inApp, inBrowser);
  });
  print('a photo of 12 megapixels from the tap to its resized JPEG (ms)', app.toFixed(0));
  print('… times what the browser needs to decode and encode (1.3)', (app / codecs).toFixed(2));
  await context.close();
}
