import type { Page } from '@playwright/test';
import { browserMemory } from './measures.ts';
import type { Bench } from './run.ts';
import { openResults } from './share.bench.ts';

const packs = ['Instant', 'Cover Star', 'Photo Booth', 'Garden Party', 'Sweethearts'];

/** From the tap until the frame in which the photo wears the pack is drawn. */
const putOn = (page: Page, name: string): Promise<number> =>
  page.getByRole('button', { name, exact: true }).evaluate(async (cell: HTMLElement) => {
    const begin = performance.now();
    cell.click();
    do await new Promise(requestAnimationFrame);
    while (document.querySelector('main[aria-busy="true"]'));
    await new Promise(requestAnimationFrame);
    return performance.now() - begin;
  });

/** One pack after another on the same photo. */
export default async function measure({ browser, openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  const session = await context.newCDPSession(page);
  await openResults(page, address);
  await page.getByRole('button', { name: 'Share', exact: true }).tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Decorate' }).first().tap();
  for (const name of packs) {
    await putOn(page, name);
    await page.waitForTimeout(1000);
  }

  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const times: string[] = [];
  for (const name of packs) {
    times.push((await putOn(page, name)).toFixed(0));
    await page.waitForTimeout(1000);
  }
  print('processor slowed 4 times: a pack that was loaded before stands (300 ms)', `${times.join(', ')} ms`);

  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  const memory: number[] = [];
  for (let count = 1; count <= 20; count++) {
    await putOn(page, packs[count % packs.length] as string);
    await page.waitForTimeout(500);
    if (count === 3 || count === 18) memory.push(await browserMemory(browser, session));
  }
  print('memory after the third and the 18th pack, which are the same (10 % more)', `${memory.join(', ')} MB`);
  await context.close();
}
