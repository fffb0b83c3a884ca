import type { Page } from '@playwright/test';
import type * as PartModule from '../../src/features/tools/engine/photo-part.ts';
import type * as FilesModule from '../../src/platform/files.ts';
import { openQuickFixes } from '../../tests/e2e/app.ts';
import { tapCalmly } from '../../tests/e2e/taps.ts';
import type * as InPage from './in-page.ts';
import { browserMemory } from './measures.ts';
import type { Bench } from './run.ts';

/** The page with the editing tools. */
export default async function measure(bench: Bench): Promise<void> {
  await measureLaying(bench);
  await measureReuse(bench);
  await measureMemory(bench);
}

/** A drawn face comes back and is laid into a photo of 12 megapixels. */
async function measureLaying({ openModules, print }: Bench): Promise<void> {
  const { page, context } = await openModules(4);
  const stop = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { layPart } = await load<typeof PartModule>('/src/features/tools/engine/photo-part.ts');
    const { files } = await load<typeof FilesModule>('/src/platform/files.ts');
    const { longestStop, makePhoto } = await load<typeof InPage>('/tools/bench/in-page.ts');
    const { canvas, photo } = await makePhoto();
    await files.write('/cache/photo.jpg', photo);
    const face = new OffscreenCanvas(900, 900);
    face.getContext('2d')?.drawImage(canvas, -1500, -600);
    await files.write('/cache/face.jpg', await face.convertToBlob({ type: 'image/jpeg', quality: 0.85 }));
    const rect = { left: 1500, top: 600, right: 2400, bottom: 1500 };
    const rule = { of: () => rect, quality: 85, edge: 24 } as const;
    return longestStop(
      async () => void (await layPart('/cache/face.jpg', '/cache/photo.jpg', { rect, rule }, '/cache/result.jpg')),
    );
  });
  print(
    'a face laid into 12 megapixels, processor slowed 4 times: the page stands still for (50 ms)',
    `${stop.toFixed(0)} ms`,
  );
  await context.close();
}

/** Goes the user's way from the home page to the tool for hair. */
async function openHair(page: Page, address: string): Promise<void> {
  tapCalmly(page);
  await page.goto(address);
  await openQuickFixes(page);
  await page.getByRole('button', { name: 'New Hair' }).click();
  const sample = page.getByRole('button', { name: 'Demo' }).first();
  await sample.waitFor();
  // The sheet is still sliding in.
  await page.waitForTimeout(1000);
  await sample.click();
  await page.getByRole('button', { name: 'Silver' }).waitFor({ timeout: 60_000 });
}

/** The next draws bring these pictures at once, each as often as any tool shows it. */
async function script(page: Page, address: string, names: readonly string[]): Promise<void> {
  const jobs = names.map((name, draw) => {
    const addresses = [0, 1, 2, 3].map((place) => `${address}/media/covers/${name}.webp?${draw}-${place}`);
    return { kind: 'draw', steps: [{ status: 'SUCCEED', generated_image_addresses: addresses }] };
  });
  await page.request.post(`${address}/__control/jobs`, { data: jobs });
}

async function run(page: Page, look: string): Promise<void> {
  await page.getByRole('button', { name: look }).click();
  await page.getByRole('button', { name: 'Compare' }).waitFor({ timeout: 60_000 });
}

async function measureReuse({ openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage(4);
  await script(page, address, ['northern-lights', 'woodblock']);
  await openHair(page, address);
  await run(page, 'Copper');
  await page.waitForTimeout(1000);
  await run(page, 'Rose');
  await page.waitForTimeout(2000);
  const time = await page.evaluate(async () => {
    const first = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Copper');
    const stage = first?.closest('main')?.firstElementChild as Element;
    let last = 0;
    new MutationObserver(() => {
      last = performance.now();
    }).observe(stage, { subtree: true, childList: true, attributes: true });
    const start = performance.now();
    first?.click();
    await new Promise((resolve) => setTimeout(resolve, 1500));
    return last - start;
  });
  print(
    'processor slowed 4 times: from the tap on a look made before to its picture (200 ms)',
    `${time.toFixed(0)} ms`,
  );
  await context.close();
}

/** Tools, and an option of each. */
const tools = [
  ['AI Hair', 'Silver'],
  ['Makeup', 'Red Lip'],
  ['AI Muscle', 'Toned'],
  ['Expression', 'Surprise'],
  ['Body Contour', 'Waist'],
] as const;

async function measureMemory({ browser, openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await script(page, address, Array(20).fill('golden-hour'));
  await openHair(page, address);
  await page.getByRole('button', { name: 'Cancel' }).click();
  const session = await context.newCDPSession(page);
  const memory: number[] = [];
  for (let round = 1; round <= 20; round++) {
    const [tool, look] = tools[round % tools.length] as (typeof tools)[number];
    await page.getByRole('button', { name: tool, exact: true }).click();
    await run(page, look);
    await page.getByRole('button', { name: 'Cancel' }).click();
    await page.getByRole('button', { name: tool, exact: true }).waitFor();
    await page.waitForTimeout(500);
    if (round === 3 || round === 20) memory.push(await browserMemory(browser, session));
  }
  print('memory after the third and the 20th tool on one page (the same)', `${memory.join(', ')} MB`);
  await context.close();
}
