import type * as DecodeModule from '../../src/media/decode-photo.ts';
import type * as DetectionModule from '../../src/platform/detection.ts';
import type * as PicturesModule from '../../src/platform/pictures.ts';
import type { Bench } from './run.ts';

/** Faces and persons, with the app's own modules as the development server gives them out. */
export default async function measure({ openPage, sources, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await page.goto(`${await sources()}assets/app.webmanifest`);
  const times = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { decodePhoto } = await load<typeof DecodeModule>('/src/media/decode-photo.ts');
    const { detection } = await load<typeof DetectionModule>('/src/platform/detection.ts');
    const { pictures } = await load<typeof PicturesModule>('/src/platform/pictures.ts');

    const open = (name: string) => decodePhoto(`assets/images/${name}`);
    const enlarged = (photo: ImageBitmap) =>
      pictures.draw({ width: 4000, height: 3000 }, (canvas) => canvas.drawImage(photo, 500, 0, 3000, 3000));
    const time = async (run: () => Promise<unknown>) => {
      const start = performance.now();
      await run();
      return performance.now() - start;
    };
    const middle = async (run: () => Promise<unknown>) => {
      const all: number[] = [];
      for (let round = 0; round < 9; round++) all.push(await time(run));
      return all.sort((a, b) => a - b)[4] ?? 0;
    };

    const portrait = await open('history_sample36.jpg');
    const large = await enlarged(portrait);
    const things = await open('img_t2v_good_sample.webp');
    const first = await time(() => detection.faces(portrait));
    const [face] = (await detection.faces(portrait)) ?? [];
    return {
      'first face, everything still to be loaded': first,
      'one face': await middle(() => detection.faces(portrait)),
      'one face in 12 megapixels': await middle(() => detection.faces(large)),
      'a photo without faces': await middle(() => detection.faces(things)),
      'the mesh of a face': await middle(async () => face && detection.mesh(portrait, face)),
      persons: await middle(() => detection.objects(portrait)),
    };
  });
  for (const [what, ms] of Object.entries(times)) print(`${what} (ms)`, ms.toFixed(0));
  await context.close();
}
