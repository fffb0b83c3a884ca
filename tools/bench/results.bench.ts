import type { BrowserContext, CDPSession, Page } from '@playwright/test';
import { startTemplate } from '../../tests/e2e/app.ts';
import { browserMemory, flick, noteBareFrames, noteFrames, scriptShare, shareInTime } from './measures.ts';
import type { Bench } from './run.ts';

const covers = ['northern-lights', 'woodblock', 'old-master', 'golden-hour'];

/** The page with the pictures of a template. */
export default async function measure(bench: Bench): Promise<void> {
  await measureArrival(bench);
  await measureBehindAd(bench);
  await measureSwiping(bench);
  await measureWaiting(bench);
}

/** The page's pictures in small, to go to any of them. */
const places = (page: Page) => page.getByRole('button', { name: /^Northern Lights \d+$/ });

/** Lets the next draws give four pictures each, every one with a file of its own, or go on for ever. */
async function script({ request }: BrowserContext, address: string, count: number, ends = true): Promise<void> {
  const jobs = Array.from({ length: count }, (_, draw) => {
    const pictures = covers.map((name) => `${address}/media/covers/${name}.webp?${draw}`);
    const step = ends ? { status: 'SUCCEED', generated_image_addresses: pictures } : { status: 'RENDERING' };
    return { kind: 'draw', steps: [step] };
  });
  await request.post(`${address}/__control/jobs`, { data: jobs });
}

/** Goes the user's way from a style on the home page to its first draw. */
async function openResults(page: Page, address: string): Promise<void> {
  const config = await (await page.request.get(`${address}/config/v4`)).json();
  // No template asks anything before it is drawn once more.
  const answer = { path: '/config/v4', times: 9, status: 200, body: { ...config, imagination_models: [] } };
  await page.request.post(`${address}/__control/answers`, { data: answer });
  await page.goto(address);
  await startTemplate(page, 'Northern Lights');
  await chooseDemo(page);
  await page.getByRole('button', { name: 'Generate' }).tap();
  await page.getByRole('button', { name: 'Got it' }).tap();
  await page.getByRole('progressbar').first().waitFor();
}

async function chooseDemo(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Demo' }).first().waitFor();
  // The sheet is still sliding in.
  await page.waitForTimeout(1000);
  await page.getByRole('button', { name: 'Demo' }).first().tap();
}

/** Whether the picture in front is there as it will stay; runs in the page. */
const isSharp = (): boolean => {
  const cover = document
    .querySelector('[data-scrolls] canvas')
    ?.closest('[data-scrolls] > div > div')?.lastElementChild;
  return !!cover && getComputedStyle(cover).visibility === 'hidden';
};

async function measureArrival({ openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await page.addInitScript(`globalThis.isSharp = ${isSharp}`);
  await script(context, address, 1);
  await openResults(page, address);
  const time = await page.evaluate(async () => {
    const ring = () => document.querySelector('[role="progressbar"]');
    while (Number(ring()?.getAttribute('aria-valuenow') ?? 100) < 100) await new Promise(requestAnimationFrame);
    const full = performance.now();
    while (!isSharp()) await new Promise(requestAnimationFrame);
    return performance.now() - full;
  });
  print('from the full ring to the first sharp picture (300 ms)', `${time.toFixed(0)} ms`);
  await context.close();
}

async function measureBehindAd({ openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await page.addInitScript(`globalThis.isSharp = ${isSharp}`);
  await script(context, address, 1);
  const body = { config_code: 'ads', get_time: 4e12, config_object: { ad_switch: true, init_model_id: '-1' } };
  const answer = { path: '/users/report_attribution', times: 9, status: 200, body };
  await context.request.post(`${address}/__control/answers`, { data: answer });
  await openResults(page, address);
  const close = page.getByRole('dialog').getByRole('button', { name: 'Cancel' });
  const time = await close.evaluate(async (button) => {
    const closed = performance.now();
    (button as HTMLElement).click();
    while (!isSharp()) await new Promise(requestAnimationFrame);
    return performance.now() - closed;
  });
  print('from the close of an ad to the first sharp picture behind it (300 ms)', `${time.toFixed(0)} ms`);
  // Ads would cover what comes next, too.
  await context.request.post(`${address}/__control/reset`);
  await context.close();
}

async function measureSwiping({ browser, openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage(4);
  await script(context, address, 6);
  await openResults(page, address);
  for (let draws = 1; draws < 6; draws++) {
    await page.getByRole('button', { name: 'Redraw' }).tap();
    await places(page)
      .nth(4 * draws)
      .waitFor();
  }
  await page.getByRole('button', { name: 'Redraw' }).waitFor();
  await page.waitForTimeout(5000);
  const session = await context.newCDPSession(page);
  const framesSince = await noteFrames(page);
  const memory: number[] = [];
  let frames: number[] = [];
  for (let round = 1; round <= 20; round++) {
    for (let turn = 1; turn < 24; turn++) await swipe(session, round % 2 ? 'right' : 'left');
    if (round === 3 || round === 20) memory.push(await browserMemory(browser, session));
    if (round === 3) frames = await framesSince();
  }
  print('… memory after the third and the 20th time through all of them (the same)', `${memory.join(', ')} MB`);

  const bareFramesSince = await noteBareFrames(page, 'row');
  for (let turn = 1; turn < 24; turn++) await swipe(session, 'left');
  const share = shareInTime(frames, await bareFramesSince());
  print('24 pictures, processor slowed 4 times: frames within 25 ms while swiping (95 %)', share);
  await context.close();
}

/** A thumb that turns one page. */
const swipe = (session: CDPSession, to: 'left' | 'right'): Promise<void> =>
  flick(session, to === 'left' ? -200 : 200, { isAside: true, y: 300, time: 110, rest: 350 });

async function measureWaiting({ openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await script(context, address, 1);
  await script(context, address, 3, false);
  await openResults(page, address);
  for (let draws = 1; draws <= 3; draws++) {
    await places(page).first().tap();
    await page.getByRole('button', { name: 'Redraw' }).tap();
  }
  print('three draws run: script (5 % of a core)', await scriptShare(page));
  await page.getByRole('button', { name: 'Change Photo' }).tap();
  await chooseDemo(page);
  await page.getByRole('button', { name: 'Generate' }).waitFor();
  print('… while another page covers them (1 %)', await scriptShare(page));
  await context.close();
}
