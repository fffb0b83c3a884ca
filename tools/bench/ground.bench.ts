import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { build, preview } from 'vite';
import { seenAll, writeSettings } from '../../tests/e2e/app.ts';
import { noteFrames } from './measures.ts';
import type { Bench } from './run.ts';

export default async function measure(bench: Bench): Promise<void> {
  await measureFirstScript(bench);
  await measureLaunchPicture(bench);
  await measureWayHome(bench);
  await measureNavigation(bench);
}

/** What the page itself names; all other script comes while the first page shows already. */
async function measureFirstScript({ address, print }: Bench): Promise<void> {
  const html = await (await fetch(address)).text();
  const names = [...html.matchAll(/(?:src|href)="([^"]+\.js)"/g)].map(([, name]) => name ?? '');
  const scripts = await Promise.all(names.map(async (name) => (await fetch(new URL(name, address))).arrayBuffer()));
  const total = scripts.reduce((sum, script) => sum + gzipSync(script).length, 0);
  print('script that the first page needs, gzipped (130 kB)', `${(total / 1000).toFixed(0)} kB`);
}

async function measureLaunchPicture({ address, openPage, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await page.route('**/*.js', () => undefined);
  await page.goto(address, { waitUntil: 'commit' });
  const painted = await page.evaluate(async () => {
    const picture = document.querySelector<HTMLImageElement>('#launch img');
    await picture?.decode();
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, 50)));
    return performance.getEntriesByName('first-contentful-paint')[0]?.startTime;
  });
  print('launch picture painted while no script has arrived', painted ? `yes, at ${painted.toFixed(0)} ms` : 'no');
  await context.close();
}

/** The splash page's last wait is the last timer of 200 ms before the next page shows. */
async function measureWayHome({ address, openPage, print }: Bench): Promise<void> {
  const { page, context } = await openPage(4);
  await writeSettings(context, { ...seenAll, sp_key_show_guide: false });
  await page.addInitScript(() => {
    const plain = window.setTimeout;
    let waited = 0;
    const timer = (callback: () => void, ms?: number) =>
      plain(() => {
        if (ms === 200) waited = performance.now();
        callback();
      }, ms);
    Object.assign(window, { setTimeout: timer });
    const look = () => {
      const shown = document.querySelector('#root > [data-phase="open"]');
      // The splash page has no text.
      if (shown?.textContent?.trim()) Object.assign(window, { way: performance.now() - waited });
      else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });
  const way = async () => {
    const found = await page.waitForFunction(() => (window as unknown as { way?: number }).way, null, {
      timeout: 60_000,
    });
    return `${Number(await found.jsonValue()).toFixed(0)} ms`;
  };
  await page.goto(address);
  print('from the end of start-up to the welcome page, CPU slowed 4 times (100 ms)', await way());
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.reload();
  print('… to the home page', await way());
  await context.close();
}

async function measureNavigation({ openPage, print }: Bench): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'bench-'));
  const output = { outDir: folder, emptyOutDir: true };
  await build({ logLevel: 'error', build: { ...output, rolldownOptions: { input: 'dev/navigation.html' } } });
  const server = await preview({ preview: { port: 0 }, build: output });
  const { page, context } = await openPage(4);
  await page.goto(`${server.resolvedUrls?.local[0]}dev/navigation.html`);
  await page.getByLabel('Text').click();
  // Pressed from within, so that the test driver's own work doesn't count.
  const framesSince = await noteFrames(page);
  await page.evaluate(async () => {
    for (let press = 0; press < 20; press++) {
      const name = press % 2 ? 'Give answer' : 'Open second';
      [...document.querySelectorAll('button')].find((button) => button.textContent === name)?.click();
      await new Promise((resolve) => setTimeout(resolve, 500));
    }
  });
  const frames = (await framesSince()).sort((one, other) => other - one);
  print('longest frame of 10 pushes and pops, CPU slowed 4 times (100 ms)', `${frames[0]?.toFixed(0)} ms`);
  print('… frames over 50 ms', frames.filter((time) => time > 50).length);
  await context.close();
  await server.close();
  await rm(folder, { recursive: true });
}
