import type * as PaintingModule from '../../src/features/magic/painting.ts';
import type * as FilesModule from '../../src/platform/files.ts';
import type * as InPage from './in-page.ts';
import type { Bench } from './run.ts';

/** From a painted photo of 12 megapixels to the three files, beside what the browser needs to decode and encode them. */
export default async function measure({ openModules, print }: Bench): Promise<void> {
  const { page, context } = await openModules();
  const [inApp, codecs] = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { PhotoPainting } = await load<typeof PaintingModule>('/src/features/magic/painting.ts');
    const { files } = await load<typeof FilesModule>('/src/platform/files.ts');
    const { compare, makePhoto } = await load<typeof InPage>('/tools/bench/in-page.ts');
    const { photo } = await makePhoto();
    await files.write('/cache/photo.jpg', photo);
    const painting = new PhotoPainting('/cache/photo.jpg');
    await painting.board.whenOpen();
    painting.board.invert();

    const write = async () => void (await painting.write());
    const sizes = [
      [864, 648],
      [864, 648],
      [2048, 1536],
    ] as const;
    const inBrowser = async () => {
      const picture = await createImageBitmap(photo);
      const encode = async ([width, height]: (typeof sizes)[number]) => {
        const canvas = new OffscreenCanvas(width, height);
        canvas.getContext('2d')?.drawImage(picture, 0, 0, width, height);
        await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
      };
      await Promise.all(sizes.map(encode));
    };
    return compare(write, inBrowser);
  });
  print('the files of a painted photo of 12 megapixels (ms)', inApp.toFixed(0));
  print('… times what the browser needs to decode and encode them (1.5)', (inApp / codecs).toFixed(2));
  await context.close();
}
