import { build, type Rolldown } from 'vite';
import type { drawModel } from '../../src/data/draw-model.ts';
import type { Bench } from './run.ts';

type Reader = { drawModel: typeof drawModel };

/** A list of templates as the backend sends it. */
export default async function measure({ address, openPage, print }: Bench): Promise<void> {
  const lib = { entry: 'src/data/draw-model.ts', formats: ['iife' as const], name: 'reader' };
  const [bundle] = (await build({ logLevel: 'warn', build: { lib, write: false } })) as Rolldown.RolldownOutput[];
  const { page, context } = await openPage(4);
  await page.goto(`${address}/assets/app.webmanifest`);
  await page.addScriptTag({ content: bundle?.output[0].code ?? '' });
  const times = await page.evaluate(() => {
    const { drawModel: codec } = (globalThis as unknown as { reader: Reader }).reader;
    const pair = { gen_image: 'https://a.example/a.webp', gen_image_blur_hash: 'LEHV6nWB2yk8' };
    const json = JSON.stringify(
      Array.from({ length: 1000 }, (_, id) => ({
        model_id: id,
        model_name: `Template ${id}`,
        cover_width_height_ratio: '3:4',
        cover_image_series: [pair, pair],
        demo_images: [pair.gen_image],
      })),
    );
    return Array.from({ length: 5 }, () => {
      const start = performance.now();
      for (const template of JSON.parse(json)) codec.read(template);
      return Math.round(performance.now() - start);
    });
  });
  print('reading 1,000 templates, processor slowed 4 times (ms, first and best)', `${times[0]}, ${Math.min(...times)}`);
  await context.close();
}
