import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { astronaut, button, type Control, choosePhoto, expect, openHome, startTemplate, test } from './app.ts';

const started = (page: Page) => page.getByText('Successfully launched new render.');

/** Opens a card of home as a new user does, who sees the guide for photos first. */
async function openCard(page: Page, name: string): Promise<void> {
  await openHome(page);
  await button(page, name).first().click();
  await expect(page.getByRole('heading', { name, level: 1 })).toBeVisible();
}

async function choose(page: Page, file: Parameters<Page['setInputFiles']>[1], isFirst: boolean): Promise<void> {
  if (isFirst) await button(page, 'Tap anywhere to continue').click({ timeout: 20_000 });
  await choosePhoto(page, file);
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

/** What was sent for the last clip. */
async function sent(page: Page, control: Control): Promise<Buffer> {
  const key = (await control.posted('/render')).at(-1)?.cropped_image_key;
  return (await page.request.get(`/media/uploads/${key}`)).body();
}

const plain = (width: number, height: number, background: string) =>
  sharp({ create: { width, height, channels: 3, background } })
    .jpeg()
    .toBuffer()
    .then((buffer) => ({ name: `${background}.jpg`, mimeType: 'image/jpeg', buffer }));

test('a photo is cut, and goes to the backend with all that was said of it', async ({ page, control }) => {
  await openCard(page, 'Living Photo');
  // Nobody has touched anything: the picker comes by itself.
  await choose(page, astronaut, true);
  await page.getByRole('textbox').fill(' She floats away ');
  await page.getByRole('textbox').blur();
  await page.getByRole('switch', { name: 'HD mode' }).setChecked(true);
  await button(page, 'Crop Ratio').click();
  await page.getByText('9:16').click();
  await button(page, 'Landscape').click();
  await page.goBack();
  await expect(button(page, 'Generate'), 'back only ends the cutting').toBeVisible();
  await button(page, 'Crop Ratio').click();
  await button(page, 'Done').click();
  await page.waitForTimeout(500);
  await button(page, 'Generate').dblclick();
  await expect(started(page)).toBeVisible();
  expect(await control.posted('/render')).toMatchObject([
    {
      model_id: '40000',
      prompt: 'She floats away',
      extra_params: { single_image: true, duration: 4, hd_mode: true },
    },
  ]);
  const { width = 0, height = 1 } = await sharp(await sent(page, control)).metadata();
  expect(width / height).toBeCloseTo(16 / 9, 1);
});

test('two photos are sent in the order that was chosen, and once more after a refusal', async ({ page, control }) => {
  await openHome(page);
  await startTemplate(page, 'Closer');
  await button(page, 'Choose Photo').first().click();
  await choose(page, await plain(900, 1200, 'red'), true);
  await button(page, 'Choose 2nd Photo').first().click();
  await choose(page, await plain(1600, 1200, 'blue'), false);
  await button(page, 'SWAP').click();
  await control.answer({ path: '/render', status: 500, times: 2 });
  await button(page, 'Generate').click();
  await button(page, 'Retry').click({ timeout: 20_000 });
  await expect(started(page)).toBeVisible();
  const order = (await control.posted('/render')).at(-1);
  expect(order).toMatchObject({ model_id: '307', extra_params: { single_image: false } });
  expect(JSON.stringify(order), 'nobody was asked for these').not.toMatch(/"(prompt|hd_mode)"/);
  const { data, info } = await sharp(await sent(page, control))
    .raw()
    .toBuffer({ resolveWithObject: true });
  expect([info.width, info.height]).toEqual([1658, 1024]);
  const isBlue = [400, 1200].map((x) => (data[(512 * info.width + x) * 3 + 2] ?? 0) > 128);
  expect(isBlue).toEqual([true, false]);
});

test('back during a slow upload leaves the way free for another clip', async ({ page, control }) => {
  const overlay = page.getByRole('status', { name: 'Uploading...' });
  await control.hold('/upload');
  await openCard(page, 'Living Photo');
  await choose(page, astronaut, true);
  await button(page, 'Generate').click();
  await expect.poll(() => control.posted('/upload')).toHaveLength(1);
  await page.goBack();
  await expect(overlay).toHaveCount(0);
  await page.getByRole('textbox').fill('She floats away');
  await page.getByRole('textbox').blur();
  await button(page, 'Generate').click();
  await expect(overlay).toBeVisible();
  await control.release('/upload');
  await expect(started(page)).toBeVisible();
  await expect
    .poll(async () => (await control.posted('/render')).map(({ prompt }) => prompt).sort())
    .toEqual(['', 'She floats away']);
});
