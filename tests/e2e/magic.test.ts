import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { button, type Control, choosePhoto, expect, openHome, test } from './app.ts';
import { fingersOn } from './fingers.ts';

const canvas = (page: Page) => page.getByLabel('Image', { exact: true }).and(page.locator(':not([inert] *)'));

/** Paints from side to side, at a part of the photo's height. */
async function paint(page: Page, height: number): Promise<void> {
  await expect(button(page, 'Invert')).toBeEnabled();
  const box = await canvas(page).boundingBox();
  if (!box) throw new Error('There is no photo.');
  const { move } = await fingersOn(page);
  // The photo is a square as wide as the screen.
  const y = box.y + box.height / 2 + (height - 0.5) * box.width;
  await move([
    [box.x + box.width * 0.2, y],
    [box.x + box.width * 0.8, y],
  ]);
  await expect(button(page, 'Undo')).toBeEnabled();
}

/** Goes the way of a new user up to the first result. */
async function drawFirst(page: Page, control: Control): Promise<void> {
  await control.job('draw', [{ status: 'SUCCEED' }]);
  await openHome(page);
  await button(page, 'Search').click();
  await page.getByRole('textbox').fill('magic brush');
  await page.getByRole('textbox').press('Enter');
  await page.getByRole('button', { name: /Magic Brush/ }).click();
  const plain = { width: 900, height: 900, channels: 3, background: '#80a0c0' } as const;
  const buffer = await sharp({ create: plain }).jpeg().toBuffer();
  await choosePhoto(page, { name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
  await paint(page, 0.25);
  await button(page, 'Next').click();

  await page.getByRole('button', { name: /^General Mode/ }).click();
  await expect(button(page, 'Free')).toBeVisible();
  // A tap into the light on the field begins to write.
  const field = page.locator('textarea');
  const { x, y } = (await field.boundingBox()) ?? { x: 0, y: 0 };
  await page.mouse.click(x + 20, y + 20);
  await expect(field).toBeFocused();
  await field.fill('blue flowers');
  await page.getByRole('textbox').blur();
  await button(page, 'Free').click();
  await button(page, 'Draw').click();
  await expect(button(page, 'Redraw')).toBeVisible({ timeout: 20_000 });
}

/** What the backend was asked to draw, oldest first. */
async function draws(control: Control): Promise<Record<string, unknown>[]> {
  const requests = await control.requests();
  return requests.map(({ body }) => Object(body)).filter((body) => body.cropped_mask_key !== undefined);
}

/** Whether a mask is white in the middle of its width, at some parts of its height. */
async function isPainted(page: Page, key: unknown, heights: readonly number[]): Promise<boolean[]> {
  const upload = await (await page.request.get(`/media/uploads/${key}`)).body();
  const { data, info } = await sharp(upload).greyscale().raw().toBuffer({ resolveWithObject: true });
  const middle = Math.floor(info.width / 2);
  return heights.map((height) => (data[Math.floor(info.height * height) * info.width + middle] ?? 0) > 128);
}

test('what is painted over becomes what the words say', async ({ page, control }) => {
  await drawFirst(page, control);
  const [draw] = await draws(control);
  expect(draw).toMatchObject({ model_id: 402, paint_mode: 'Free', ext_args: { custom_prompt: 'blue flowers' } });
  expect(await isPainted(page, draw?.cropped_mask_key, [0.1, 0.25, 0.5])).toEqual([false, true, false]);
});

test('from a result the user goes back to the strokes, adds one and draws again', async ({ page, control }) => {
  await drawFirst(page, control);
  await control.job('draw', [{ status: 'SUCCEED' }]);
  await button(page, 'Redraw').click();
  await button(page, 'Brush').click();
  await paint(page, 0.75);
  await button(page, 'Next').click();
  await button(page, 'Generate').click();
  await expect.poll(async () => (await draws(control)).length, { timeout: 20_000 }).toBe(2);
  const again = (await draws(control))[1];
  expect(again).toMatchObject({ model_id: 402, paint_mode: 'Free', ext_args: { custom_prompt: 'blue flowers' } });
  expect(await isPainted(page, again?.cropped_mask_key, [0.1, 0.25, 0.5, 0.75])).toEqual([false, true, false, true]);
});
