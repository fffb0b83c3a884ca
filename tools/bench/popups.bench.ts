import type { Page } from '@playwright/test';
import { seenAll, writeSettings } from '../../tests/e2e/app.ts';
import { flick, noteBareFrames, noteFrames, shareInTime } from './measures.ts';
import type { Bench } from './run.ts';

/** A user for whom the cards of the week are due, and one who gets everything at once. */
const cardsDue = { ...seenAll, home_known: true, sp_key_today_show_open_screen: 0 };
const allDue = { sp_key_show_guide: true, sp_key_ump_show: true, request_notification: true, home_known: true };

/** What speaks up by itself when the app has started. */
export default async function measure(bench: Bench): Promise<void> {
  await measureStart(bench);
  await measureCards(bench);
}

async function measureStart({ openPage, address, print }: Bench): Promise<void> {
  async function timeToHome(settings: object): Promise<number> {
    const { page, context } = await openPage(4);
    await writeSettings(context, settings);
    const body = { config_code: 'popups', get_time: 4e12, config_object: { ad_switch: false, init_model_id: '109' } };
    const answer = { path: '/users/report_attribution', times: 9, status: 200, body };
    await context.request.post(`${address}/__control/answers`, { data: answer });
    await page.goto(address);
    const time = await page.evaluate(async () => {
      while (!document.querySelector('[role="tab"]')) await new Promise(requestAnimationFrame);
      return new Promise<number>((resolve) => requestAnimationFrame(resolve));
    });
    await context.close();
    return time;
  }
  const times: { none: number; all: number }[] = [];
  for (let round = 0; round < 5; round++) {
    times.push({ none: await timeToHome(seenAll), all: await timeToHome({ ...allDue, sp_key_app_launch: 3 }) });
  }
  const middle = (due: 'none' | 'all') => times.map((time) => time[due]).sort((a, b) => a - b)[2] ?? Number.NaN;
  const ratio = (middle('all') / middle('none')).toFixed(3);
  print('from the splash to home, everything due beside nothing due (1.05)', ratio);
}

async function measureCards({ openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage(4);
  await page.goto(address);
  await page.getByRole('tab').first().waitFor();
  // The pictures are fetched for the next start.
  await page.waitForTimeout(5000);
  await writeSettings(context, cardsDue);
  await page.goto(address);
  const { time, requests } = await page.evaluate(async () => {
    while (!document.querySelector('[role="dialog"]')) await new Promise(requestAnimationFrame);
    const opened = performance.now();
    const card = '[role="dialog"] div:not([inert]) > section';
    while (!document.querySelector(`${card} :is([data-state="shown"], [data-ready="true"])`)) {
      await new Promise(requestAnimationFrame);
    }
    const time = performance.now() - opened;
    const pictures = document.querySelectorAll<HTMLImageElement>(`${card} > div img`);
    return { time, requests: [...pictures].filter(({ src }) => !src.startsWith('blob:')).length };
  });
  print('the cards of the week, processor slowed 4 times: the first is sharp (200 ms)', `${time.toFixed(0)} ms`);
  print('… pictures of it that were asked for (0)', requests);

  await page.waitForTimeout(1500);
  const framesSince = await noteFrames(page, true);
  await swipe(page);
  const frames = await framesSince();
  await context.close();
  const bare = await openPage(4);
  const bareFramesSince = await noteBareFrames(bare.page, 'row', true);
  await swipe(bare.page);
  print('… frames within 25 ms while swiping (95 %)', shareInTime(frames, await bareFramesSince()));
  await bare.context.close();
}

async function swipe(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  for (let turn = 0; turn < 20; turn++) await flick(session, turn % 2 ? 250 : -250, { isAside: true, y: 250 });
}
