import type { CDPSession, Page } from '@playwright/test';
import { offerLongFeed } from './home.bench.ts';
import { flick, noteBareFrames, noteFrames, pageMemory, shareInTime } from './measures.ts';
import type { Bench } from './run.ts';

/** Leafing through templates as large as the screen, the processor slowed 4 times. */
export default async function measure({ openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage(4);
  await offerLongFeed(context, address, false);
  await page.goto(address);
  await page.getByRole('button', { name: 'Section 1', exact: true }).waitFor({ timeout: 60_000 });
  await page.waitForTimeout(3000);
  const session = await context.newCDPSession(page);

  const times: number[] = [];
  for (let round = 0; round < 5; round++) {
    times.push(await open(page));
    await close(page);
  }
  const middle = times.sort((a, b) => a - b)[2] ?? Number.NaN;
  print('From the tap on a card until its cover moves, ms (at most 100)', Math.round(middle));

  await open(page);
  const framesSince = await noteFrames(page, true);
  await leaf(session, 60);
  const frames = await framesSince();
  const first = await pageMemory(session);
  await leaf(session, 60, 'back');
  await leaf(session, 60);
  const last = await pageMemory(session);
  const bareFramesSince = await noteBareFrames(page, 'row', true);
  await leaf(session, 10);
  print('Frames within 25 ms, also over the end of a section (95 %)', shareInTime(frames, await bareFramesSince()));
  print('Memory after the first and the third time through 60 templates', `${first}; ${last}`);
  await context.close();
}

/** Gives the time until the first frame after the one in which the cover has begun to fly. */
async function open(page: Page): Promise<number> {
  const time = page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        let tapped = 0;
        addEventListener('touchend', ({ timeStamp }) => (tapped = timeStamp), { capture: true, once: true });
        const observer = new MutationObserver(() => {
          if (!document.querySelector('body > img')) return;
          observer.disconnect();
          requestAnimationFrame(() => requestAnimationFrame((now) => resolve(now - tapped)));
        });
        observer.observe(document.body, { childList: true });
      }),
  );
  await page.locator('[data-card="section-0 1"]').tap();
  const found = await time;
  await page.waitForTimeout(1500);
  return found;
}

async function close(page: Page): Promise<void> {
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).tap();
  await page.waitForTimeout(1500);
}

async function leaf(session: CDPSession, pages: number, way: 'on' | 'back' = 'on'): Promise<void> {
  for (let page = 0; page < pages; page++) await flick(session, way === 'on' ? -250 : 250, { isAside: true, y: 300 });
}
