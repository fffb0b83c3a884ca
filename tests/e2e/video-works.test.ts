import type { Page } from '@playwright/test';
import type { JobStep } from '../../server/control.ts';
import { Control, expect, openHome, seenAll, startTemplate, test, writeSettings } from './app.ts';
import { startDevServer } from './dev-server.ts';

const field = (page: Page) => page.getByRole('textbox', { name: 'Enter Prompt' });
const failed = (page: Page) => page.getByRole('heading', { name: 'Your video failed.' });
const tiles = (page: Page) => page.getByRole('article');

async function sendPrompt(page: Page, prompt: string): Promise<void> {
  await startTemplate(page, 'Text to Video');
  await field(page).fill(prompt);
  await page.getByRole('button', { name: 'Generate' }).click();
}

async function openWorks(page: Page): Promise<void> {
  await page.getByRole('tab', { name: 'Asset' }).click({ timeout: 20_000 });
  await page.getByRole('tab', { name: 'My Videos' }).click();
}

/** A finished render whose clip is there at once. */
const success = (baseURL: string | undefined): JobStep => ({
  status: 'SUCCEED',
  generated_video_address: `${baseURL}/media/samples/lighthouse.mp4?result`,
});

test('a clip outlives reloads; it is watched, saved, made again and deleted', async ({ page, control, baseURL }) => {
  await control.job('render', [{ status: 'RENDERING', process: 0.4, time_left: 9 }, success(baseURL)]);
  await control.hold('/render/process', 1);
  await openHome(page);
  await sendPrompt(page, 'A lighthouse');
  await page.getByRole('button', { name: 'Got it' }).click();
  await openWorks(page);
  await expect(page.getByText('Rendering')).toBeVisible();

  await page.route('**/*?result', () => undefined);
  const isArriving = page.waitForRequest('**/*?result');
  await page.reload();
  await control.release('/render/process');
  await isArriving;
  await expect(page.getByText('Your video is ready!')).toBeVisible();
  await page.unroute('**/*?result');
  await page.reload();

  await openWorks(page);
  await tiles(page).getByRole('button', { name: 'Text to Video' }).click();
  const clip = page.getByRole('button', { name: 'Video', exact: true });
  await expect(clip).toHaveAttribute('aria-pressed', 'true');
  await clip.click();
  await expect(clip).toHaveAttribute('aria-pressed', 'false');

  const saved = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Save' }).click();
  expect((await saved).suggestedFilename()).toMatch(/\.mp4$/);
  await expect(page.getByText('Saved Successfully')).toBeVisible();

  await page.getByRole('button', { name: 'Generate Again' }).click();
  await expect(field(page)).toHaveValue('A lighthouse');
  await page.goBack();

  for (const choice of ['Cancel', 'Delete']) {
    await page.getByRole('button', { name: 'Delete' }).click();
    await page.getByRole('dialog').getByRole('button', { name: choice }).click();
  }
  await expect(page.getByText('No project yet')).toBeVisible();
  await page.reload();
  await openWorks(page);
  await expect(page.getByText('No project yet')).toBeVisible();
  expect(await control.posted('/render')).toHaveLength(1);
});

test('a clip that fails can be made anew, and deleted', async ({ page, control }) => {
  await control.job('render', [{ status: 'NSFW' }]);
  await openHome(page);
  await sendPrompt(page, 'A quiet harbor');
  await page.getByRole('button', { name: 'Got it' }).click();
  await expect(failed(page)).toBeVisible();
  await page.getByRole('button', { name: 'Remake' }).click();
  await expect(field(page)).toHaveValue('A quiet harbor');
  expect(await control.posted('/render')).toHaveLength(1);

  await page.goBack();
  await openWorks(page);
  await expect(tiles(page)).toContainText('Failed');
  await tiles(page).click({ delay: 800 });
  await tiles(page).getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('No project yet')).toBeVisible();
});

test('a clip that we lost track of goes on at the same render', async ({ page, control, baseURL }) => {
  await control.job('render', [success(baseURL)]);
  await control.answer({ path: '/render/process', times: 8, status: 400 });
  await page.route('**/*?result', (route) => route.fulfill({ body: 'Log in to this network first.' }), { times: 1 });
  await openHome(page);
  await sendPrompt(page, 'A quiet harbor');
  await page.getByRole('button', { name: 'Got it' }).click();
  await expect(failed(page)).toBeVisible({ timeout: 20_000 });
  await page.goBack();
  await openWorks(page);
  await tiles(page).getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Your video is ready!')).toBeVisible();
  await page.getByRole('button', { name: 'Review', exact: true }).click();
  await page.getByRole('button', { name: 'Failed to Load' }).click();
  await expect(page.getByRole('button', { name: 'Video', exact: true })).toHaveAttribute('aria-pressed', 'true');
  expect(await control.posted('/render')).toHaveLength(1);
});

test('a request that fails is sent again at a tap; a full queue only says so', async ({ page, control }) => {
  await openHome(page);
  await sendPrompt(page, 'A harbor #busy');
  await expect(page.getByText('The queue is full. Please try again in 30 s.')).toBeVisible({ timeout: 10_000 });
  await expect(page.getByRole('dialog')).toBeHidden();
  await control.answer({ path: '/render', times: 2, status: 500 });
  await field(page).fill('A harbor');
  await page.getByRole('button', { name: 'Generate' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Retry' }).click({ timeout: 10_000 });
  await expect(page.getByText('Successfully launched new render.')).toBeVisible();
});

test.describe('in the sources', () => {
  const addressOf = startDevServer();

  test('of ten clips at once three fail, each in its own way', async ({ page, context }) => {
    test.slow();
    const address = addressOf('');
    await context.addCookies([{ name: 'trial', value: 'ten clips', url: address }]);
    const control = new Control(page, address);
    await writeSettings(context, seenAll, address);
    await page.goto(address);
    await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible({ timeout: 20_000 });
    const endings: Record<number, JobStep> = { 2: { status: 'FAILED' }, 5: { status: 'NSFW' }, 8: { status: 'odd' } };
    for (let index = 0; index < 10; index++) {
      await control.job('render', [{ status: 'WAITING' }, endings[index] ?? success(address.slice(0, -1))]);
    }
    await page.evaluate(async (path) => (await import(path)).startClips(10), '/tests/e2e/video-works.page.ts');
    // The notices end with the page; what the works have come to does not.
    await page.reload();
    await openWorks(page);
    await expect(tiles(page).getByText('0m 4s')).toHaveCount(7);
    await expect(tiles(page).getByText('Failed')).toHaveCount(2);
    await expect(tiles(page).getByRole('button', { name: 'Retry' })).toHaveCount(1);

    // Clips whose end was not stored before the page went have been offered meanwhile.
    await page.reload();
    await openWorks(page);
    const last = tiles(page).last();
    await last.scrollIntoViewIfNeeded();
    await expect(last.getByText('0m 4s')).toBeVisible();
    await last.click();
    await expect(page.getByRole('heading', { name: 'Creation' })).toBeVisible();
    await page.goBack();
    await expect(page.getByRole('heading', { name: 'Creation' })).toHaveCount(0);
    await expect(last, 'the list stands where it was left').toBeInViewport();
  });
});
