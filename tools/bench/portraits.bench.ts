import type { Page } from '@playwright/test';
import type * as SelfiesModule from '../../src/features/portraits/create/selfies.ts';
import type * as PicturesModule from '../../src/platform/pictures.ts';
import { startTemplate } from '../../tests/e2e/app.ts';
import type * as InPage from './in-page.ts';
import { scriptShare } from './measures.ts';
import type { Bench } from './run.ts';

export default async function measure(bench: Bench): Promise<void> {
  await measureSelfies(bench);
  await measureRunning(bench);
  await measureWayToPortraits(bench);
}

async function measureSelfies({ openModules, print }: Bench): Promise<void> {
  const { page, context } = await openModules();
  const most = await page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { Selfies } = await load<typeof SelfiesModule>('/src/features/portraits/create/selfies.ts');
    const { pictures } = await load<typeof PicturesModule>('/src/platform/pictures.ts');
    const { makePhoto } = await load<typeof InPage>('/tools/bench/in-page.ts');
    const { photo } = await makePhoto();
    const { decode } = pictures;
    let [open, most] = [0, 0];
    pictures.decode = async (...request) => {
      most = Math.max(most, ++open);
      const picture = await decode(...request);
      const close = picture.close.bind(picture);
      picture.close = () => {
        open--;
        close();
      };
      return picture;
    };
    await new Selfies().add(Array.from({ length: 9 }, (_, place) => new File([photo], `${place}.jpg`)));
    return most;
  });
  print('nine photos of 12 megapixels: decoded at a time (2)', most);
  await context.close();
}

async function openHome(page: Page, address: string): Promise<void> {
  await page.goto(address);
  await page.getByRole('tab', { name: 'Home' }).waitFor();
}

/** Has the portraits of a set made of somebody whom everybody may try. */
async function start(page: Page, set: string): Promise<void> {
  const section = page.locator('section', { has: page.getByRole('heading', { name: set }) });
  await section.scrollIntoViewIfNeeded();
  await section.getByRole('button').nth(1).click();
  await page.getByRole('button', { name: 'Start' }).click();
  await page.getByRole('button', { name: 'Demo 1' }).click();
  await page.getByRole('button', { name: 'Start' }).last().click();
  await page.getByRole('button', { name: 'Got it' }).click();
}

async function measureRunning({ address, openPage, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  const progress = { process: 0.4, in_line: 0, time_left_in_seconds: 600 };
  const body = { draw_request_id: 'running', draw_status: 'RENDERING', progress };
  const answer = { path: '/ai-photo/process', times: 10_000, status: 200, body };
  await page.request.post(`${address}/__control/speed`, { data: { factor: 100 } });
  await page.request.post(`${address}/__control/answers`, { data: answer });
  await openHome(page, address);
  for (const set of ['Ten Journeys', 'Ten Artists', 'New Profile Pictures']) await start(page, set);
  await page.getByRole('tab', { name: 'Asset' }).click();
  await page.getByRole('progressbar').first().waitFor();
  await page.getByRole('tab', { name: 'Home' }).click();
  await startTemplate(page, 'Text to Video');
  print('three sets running: script while a page covers the works (1 %)', await scriptShare(page));
  await page.request.post(`${address}/__control/reset`);
  await context.close();
}

async function measureWayToPortraits({ address, openPage, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  await openHome(page, address);
  // The usual 250 are full before the end.
  await page.evaluate(() => performance.setResourceTimingBufferSize(5000));
  /** When so many portraits were there. */
  const times: number[] = [];
  page.on('response', async (response) => {
    if (!response.url().includes('/ai-photo/process')) return;
    const { generated_image_addresses: drawn } = await response.json();
    for (let place = times.length; place < drawn.length; place++) times.push(performance.now());
  });
  const begun = page.waitForRequest(/\/ai-photo(\?|$)/).then(() => performance.now());
  await start(page, 'Ten Journeys');
  await page.getByText('Your AI Photos are ready!').waitFor({ timeout: 600_000 });
  const [told, download] = await page.evaluate(() => {
    const entries = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const answer = entries.findLast(({ name }) => name.includes('/ai-photo/process'));
    const last = entries.findLast(({ name }) => name.includes('/media/pictures/'));
    if (!answer || !last) throw new Error('The requests are unknown.');
    return [performance.now() - answer.responseEnd, last.duration];
  });
  const seconds = (time = Number.NaN) => `${(time / 1000).toFixed(1)} s`;
  const from = await begun;
  print('from SUCCEED until the user is told (500 ms and the next)', `${told.toFixed(0)} ms`);
  print('… the transfer of the last portrait', `${download.toFixed(0)} ms`);
  print('the first portrait is drawn (15 s)', seconds((times[0] ?? Number.NaN) - from));
  print('… all ten (120 s)', seconds((times[9] ?? Number.NaN) - from));
  await context.close();
}
