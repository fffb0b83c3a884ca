import type { Locator, Page } from '@playwright/test';
import type { JobStep } from '../../server/control.ts';
import { button, type Control, expect, openHome, startTemplate, test } from './app.ts';
import { fingersOn } from './fingers.ts';

const places = (page: Page) => page.getByRole('button', { name: /^Northern Lights \d+$/ });

/** What a finger reaches; the pages beside the one in front are drawn, too. */
const inFront = (page: Page) => page.locator(':not([inert] *)');

/** How the next draws are to go. */
async function script(control: Control, ...draws: JobStep[][]): Promise<void> {
  for (const steps of draws) await control.job('draw', steps);
}

const soon: JobStep[] = [{ status: 'SUCCEED' }];

/** Goes the way of a new user, from a style on the home page to its first draw. */
async function drawFirst(page: Page, control: Control): Promise<void> {
  const config = await (await page.request.get('/config/v4')).json();
  // No template asks anything before it is drawn once more.
  const body = { ...config, imagination_models: [] };
  await control.answer({ path: '/config/v4', times: 9, status: 200, body });
  await openHome(page);
  await startTemplate(page, 'Northern Lights');
  await page.getByText('Demo').first().click();
  await button(page, 'Generate').click();
  await button(page, 'Got it').click();
  await expect(places(page)).toHaveCount(4);
}

/** Draws the first picture once more. */
async function redraw(page: Page): Promise<void> {
  // A quick second tap would count as one with the last.
  await page.waitForTimeout(600);
  await places(page).first().click();
  await button(page, 'Redraw').click();
}

async function closeSheet(page: Page): Promise<void> {
  await expect(async () => {
    await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toHaveCount(0, { timeout: 3000 });
  }).toPass();
}

/** What the pictures of the page are made of; the own photo is seen while one holds them. */
const own = (page: Page): Locator => page.locator('main [data-shown] > img');

test('a sample photo becomes four pictures, to compare and to save', async ({ page, control }) => {
  await script(control, [{ status: 'RENDERING', after: 1000 }, { status: 'SUCCEED' }], soon);
  await drawFirst(page, control);
  await expect(page.getByRole('progressbar').first()).toBeVisible();
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });

  const fingers = await fingersOn(page);
  await fingers.drag([[150, 350]]);
  await expect(own(page)).toBeVisible();
  await fingers.lift();
  await expect(own(page)).toBeHidden();
  // A right thumb begins on the buttons.
  const { x, y } = (await button(page, 'HD').boundingBox()) ?? { x: 0, y: 0 };
  await fingers.move([
    [x + 30, y + 20],
    [60, y + 20],
  ]);
  await expect(places(page).nth(1)).toHaveAttribute('aria-current', 'true');

  await button(page, 'Back').click();
  const guide = page.getByText('Not satisfied?');
  await expect(guide).toBeVisible();
  // It stands for a moment, whatever one taps.
  await expect(async () => {
    if (await guide.isVisible()) await guide.click({ timeout: 500 });
    await expect(guide).toHaveCount(0, { timeout: 500 });
  }).toPass();
  await button(page, 'Back').click();
  await button(page, 'Stay').click();
  const question = page.waitForEvent('dialog');
  // It never ends when it is given up.
  page.reload().catch(() => undefined);
  await (await question).dismiss();
  const saved = page.waitForEvent('download');
  await button(page, 'Save').click();
  await saved;
  await expect(button(page, 'Save')).toHaveCount(0);
  await page.getByText('Got it').click();
  await redraw(page);
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });
  await button(page, 'Back').click();
  await button(page, 'Leave').click();
  await page.getByRole('tab', { name: 'Asset' }).click();
  await expect(page.getByText('Northern Lights')).toBeVisible();
});

test('three draws run at once; one that fails is drawn again', async ({ page, control }) => {
  await script(
    control,
    soon,
    [{ status: 'RENDERING', after: 8000 }, { status: 'FAILED' }],
    [{ status: 'RENDERING', after: 12_000 }, { status: 'SUCCEED' }],
    [{ status: 'RENDERING', after: 12_000 }, { status: 'SUCCEED' }],
    soon,
  );
  await drawFirst(page, control);
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });
  for (let draws = 2; draws <= 4; draws++) {
    await redraw(page);
    await expect(places(page)).toHaveCount(4 * draws);
  }
  await redraw(page);
  await expect(page.getByText('Max 3 tasks at once.')).toBeVisible();
  await expect(places(page)).toHaveCount(16);

  await expect(page.getByText('Service Exception')).toBeVisible({ timeout: 20_000 });
  await closeSheet(page);
  await places(page).nth(5).click();
  await button(page, 'Tap to restart').click();
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });
  await places(page).last().click();
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });
  const asked = await control.posted('/draw');
  expect(asked).toHaveLength(5);
  expect(asked.at(-1)).toMatchObject({ last_draw_request_id: expect.any(String) });
});

test('pictures come although the upload has failed and the network was off for ten seconds', async ({
  page,
  context,
  control,
}) => {
  await script(control, [{ status: 'RENDERING', after: 4000 }, { status: 'SUCCEED' }]);
  await control.answer({ path: '/upload', status: 500 });
  await drawFirst(page, control);
  await expect(page.getByText('Network Error')).toBeVisible();
  await closeSheet(page);
  await button(page, 'Tap to restart').click();
  await expect.poll(async () => (await control.requests()).some(({ path }) => path === '/draw/process')).toBe(true);
  await context.setOffline(true);
  await page.waitForTimeout(10_000);
  await context.setOffline(false);
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.reload();
  await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible({ timeout: 20_000 });
});

test('every failure is told, and leaves a way on', async ({ page, control, baseURL }) => {
  test.slow();
  const refuse = (status: number, code: number, headers = {}) =>
    control.answer({ method: 'POST', path: '/draw', times: 2, status, headers, body: { code, message: 'No' } });
  const drawn = (...names: string[]) =>
    script(control, [
      {
        status: 'SUCCEED',
        generated_image_address: null,
        generated_image_addresses: names.map((name, place) => `${baseURL}/media/covers/${name}.webp?${place}`),
      },
    ]);
  await script(control, soon);
  await drawFirst(page, control);
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });

  /** What happens, what the user is told, and what the last place of the draw offers. */
  const cases: [what: string, prepare: () => Promise<void>, told: string, way: string][] = [
    ['it fails', () => script(control, [{ status: 'FAILED' }]), 'Service Exception', 'Tap to restart'],
    [
      'it is refused with a reason',
      () => script(control, [{ status: 'FAILED', message: 'Choose a photo with a face in it.' }]),
      'Choose a photo with a face in it.',
      'Change Photo',
    ],
    ['it gives nothing', () => drawn(), 'Service Exception', 'Tap to restart'],
    ['too few pictures', () => drawn('woodblock'), '', 'Tap to restart'],
    ['too many', () => drawn(...Array(6).fill('woodblock')), '', 'Save'],
    ['one is lost', () => drawn('woodblock', 'woodblock', 'woodblock', 'gone'), '', 'Tap to reload'],
    ['it is sensitive', () => script(control, [{ status: 'NSFW' }]), 'Creation Failed', 'Change Photo'],
    ['a full queue', () => refuse(429, 40013, { 'Retry-After': '30' }), 'Please try again in', 'Tap to restart'],
    ['a full queue without a time', () => refuse(429, 40013), 'The queue is full', 'Tap to restart'],
    ['its words are refused', () => refuse(400, 40017), 'Inappropriate keywords', 'Tap to restart'],
  ];
  for (const [draw, [what, prepare, told, way]] of cases.entries()) {
    await test.step(what, async () => {
      await prepare();
      await redraw(page);
      await expect(places(page)).toHaveCount(4 * (draw + 2));
      if (told) await expect(page.getByText(told).first()).toBeVisible({ timeout: 15_000 });
      if (await page.getByRole('dialog').count()) await closeSheet(page);
      await places(page).last().click();
      await expect(button(page, way).and(inFront(page))).toBeEnabled({ timeout: 15_000 });
    });
  }
});
