import { build, type Rolldown } from 'vite';
import type * as Views from './marked-up-texts.tsx';
import type { Bench } from './run.ts';

export default async function measure({ address, openPage, print }: Bench): Promise<void> {
  const lib = { entry: 'tools/bench/marked-up-texts.tsx', formats: ['iife' as const], name: 'views' };
  const define = { 'process.env.NODE_ENV': '"production"' };
  const [bundle] = (await build({
    logLevel: 'warn',
    define,
    build: { lib, write: false },
  })) as Rolldown.RolldownOutput[];

  async function drawInNewPage(): Promise<number> {
    const { page, context } = await openPage(4);
    await page.goto(`${address}/assets/app.webmanifest`);
    for (const file of bundle?.output ?? []) {
      if (file.type === 'chunk') await page.addScriptTag({ content: file.code });
      else await page.addStyleTag({ content: String(file.source) });
    }
    const time = await page.evaluate(() => {
      const { views } = globalThis as unknown as { views: typeof Views };
      // An app that runs has drawn something before.
      views.drawButtons();
      return views.drawTexts();
    });
    await context.close();
    return Math.round(time);
  }

  const times: number[] = [];
  for (let round = 0; round < 9; round++) times.push(await drawInNewPage());
  times.sort((a, b) => a - b);
  print('drawing 50 texts with tags, processor slowed 4 times (ms, best and middle)', `${times[0]}, ${times[4]}`);
}
