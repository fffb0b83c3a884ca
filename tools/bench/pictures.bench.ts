import type * as DirectoriesModule from '../../src/data/directories.ts';
import type * as ImportModule from '../../src/media/picker/import.ts';
import type * as PreparationsModule from '../../src/media/picker/preparations.ts';
import type { Bench } from './run.ts';

/** From the tap on a photo of 12 megapixels to what a feature gets, beside what the browser needs for the codecs alone. */
export default async function measure({ openPage, sources, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await page.goto(`${await sources()}assets/app.webmanifest`);
  const [app = 0, codecs = 0] = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    await load('/@vite/client');
    const { initAppDirectories } = await load<typeof DirectoriesModule>('/src/data/directories.ts');
    const { toPickerFile } = await load<typeof ImportModule>('/src/media/picker/import.ts');
    const { halfBodySize } = await load<typeof PreparationsModule>('/src/media/picker/preparations.ts');
    await initAppDirectories();

    const whole = new OffscreenCanvas(4000, 3000);
    const small = new OffscreenCanvas(1280, 960);
    const sample = await (await fetch('/assets/images/history_sample36.jpg')).blob();
    const context = whole.getContext('2d') as OffscreenCanvasRenderingContext2D;
    context.drawImage(await createImageBitmap(sample), 0, 0, 4000, 3000);
    const grain = context.getImageData(0, 0, 4000, 3000);
    for (let i = 0; i < grain.data.length; i++) (grain.data[i] as number) += ((i * 7919) % 13) - 6;
    context.putImageData(grain, 0, 0);
    const photo = await whole.convertToBlob({ type: 'image/jpeg', quality: 0.92 });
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
  print('a photo of 12 megapixels from the tap to its resized JPEG (ms)', app.toFixed(0));
  print('… times what the browser needs to decode and encode (1.3)', (app / codecs).toFixed(2));
  await context.close();
}
