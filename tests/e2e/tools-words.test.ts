import type { Page } from '@playwright/test';
import { button, type Control, choosePhoto, expect, openHome, openQuickFixes, startTemplate, test } from './app.ts';
import { fingersOn } from './fingers.ts';

/** Goes the user's way from the home page to a tool on its card. */
async function openCard(page: Page, name: string): Promise<void> {
  await openHome(page);
  await openQuickFixes(page);
  await button(page, name).click();
  await choosePhoto(page);
}

/** Paints a stroke at this height, as soon as the photo is there. It is, when the button takes taps. */
async function paint(page: Page, y: number, result: string): Promise<void> {
  const fingers = await fingersOn(page);
  await expect(async () => {
    await fingers.move([
      [120, y],
      [200, y + 20],
      [280, y],
    ]);
    await expect(button(page, result).last()).toBeEnabled({ timeout: 300 });
  }).toPass();
}

/** The next draws bring these pictures at once. */
async function script(control: Control, address: string, ...names: string[]): Promise<void> {
  for (const name of names) {
    const generated_image_addresses = [`${address}/media/covers/${name}.webp`];
    await control.job('draw', [{ status: 'SUCCEED', generated_image_addresses }]);
  }
}

test('things go one after another; a step back leads on elsewhere, and a touch-up is gone on from', async ({
  page,
  control,
  baseURL,
}) => {
  await control.speed(20);
  await script(control, baseURL ?? '', 'northern-lights', 'woodblock', 'golden-hour');
  await openCard(page, 'Remove Objects AI Editor');
  async function remove(y: number): Promise<void> {
    await paint(page, y, 'Remove');
    await button(page, 'Remove').click();
    await expect(button(page, 'Remove')).toBeHidden();
    await expect(button(page, 'Compare')).toBeVisible({ timeout: 20_000 });
  }
  await expect(button(page, 'Remove')).toBeDisabled();
  await remove(350);
  await expect(button(page, 'Remove')).toBeDisabled();
  await remove(400);
  await button(page, 'Undo').click();

  await button(page, 'Eraser').click();
  await paint(page, 400, 'Done');
  await button(page, 'Done').last().click();
  await expect(page.getByText('Opacity')).toHaveCount(0);

  await remove(300);
  await expect(button(page, 'Redo')).toBeDisabled();
  const photos = (await control.posted('/draw')).map((body) => body.cropped_image_key);
  expect(new Set(photos).size).toBe(3);
  expect(new Set((await control.posted('/draw')).map((body) => body.cropped_mask_key)).size).toBe(3);
  await button(page, 'Done').click();
  await expect(button(page, 'Chat Edit')).toBeVisible();
});

/** Sends away a message that a job has failed. */
async function dismiss(page: Page): Promise<void> {
  await expect(button(page, 'Retry')).toBeVisible({ timeout: 20_000 });
  await page.waitForTimeout(500);
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('one portrait before several places, while half a sentence stands in the field', async ({ page, control }) => {
  await control.speed(20);
  await openCard(page, 'New Background AI Filter');
  const field = page.getByRole('textbox');
  const write = async (words: string) => {
    await field.fill(words);
    // A tap beside the field only ends the writing.
    await page.mouse.click(200, 150);
  };
  await field.click();
  await page.mouse.click(200, 150);
  await expect(field).toHaveValue('Hawaiian beach at noon');
  for (const place of ['Paris at dawn', 'a jungle']) {
    await write(place);
    await button(page, 'Generate').click();
    await expect(field).toHaveValue('');
    await expect(button(page, 'Compare')).toBeVisible({ timeout: 20_000 });
  }
  await write('half a sen');
  await button(page, 'Undo').click();
  await expect(field).toHaveValue('a jungle');
  await button(page, 'Redo').click();
  await expect(field).toHaveValue('half a sen');

  await field.fill('a cave #fail');
  await field.press('Enter');
  await dismiss(page);
  await expect(field).toHaveValue('a cave #fail');
  const [first, second] = await control.posted('/draw');
  expect(second?.cropped_image_key).toBe(first?.cropped_image_key);
});

test('a drawn picture is changed by words; another photo takes the refused ones over', async ({ page, control }) => {
  await control.speed(20);
  await control.job('draw', [{ status: 'SUCCEED' }]);
  await openHome(page);
  await startTemplate(page, 'Northern Lights');
  await page.getByText('Demo').first().click();
  await button(page, 'Generate').click();
  await button(page, 'Got it').click();
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });
  await button(page, 'Edit').click();
  await button(page, 'Try Now').click();

  await button(page, 'Describe your edit').click();
  const sheet = page.getByRole('dialog');
  await sheet.getByRole('button', { name: 'Polaroid' }).click();
  await expect(sheet.getByRole('button', { name: 'Remove Image' })).toBeVisible();
  await expect(sheet.getByRole('textbox')).toBeFocused();
  await sheet.getByRole('textbox').fill('make it autumn #unsafe');
  await page.goBack();
  await expect(sheet).toHaveCount(0);
  await button(page, 'Generate').click();
  await button(page, 'Change Photo').click({ timeout: 20_000 });
  await choosePhoto(page);
  await button(page, 'make it autumn #unsafe').click();
  await sheet.getByRole('textbox').fill('make it autumn');
  await sheet.getByRole('button', { name: 'Generate' }).click();
  await expect(button(page, 'Compare')).toBeVisible({ timeout: 20_000 });
  const photos = (await control.posted('/draw')).slice(1).map((body) => body.cropped_image_keys);
  expect(photos).toMatchObject([{ length: 2 }, { length: 2 }]);

  await button(page, 'Cancel').click();
  await expect(button(page, 'Exit without Saving')).toBeVisible();
});

test('after a failure what was painted and written is still there', async ({ page, control }) => {
  await control.speed(20);
  await openCard(page, 'Remove Objects AI Editor');
  await button(page, 'Cancel').click();
  await button(page, 'Inpaint').click();
  await expect(button(page, 'Continue')).toBeDisabled();
  await paint(page, 350, 'Continue');
  const sheet = page.getByRole('dialog');
  await button(page, 'Continue').click();
  await expect(sheet.getByRole('textbox')).toBeVisible();
  // Nothing beneath a sheet takes taps while it arrives.
  await expect(async () => {
    await page.mouse.click(200, 100);
    await expect(sheet).toHaveCount(0, { timeout: 1000 });
  }).toPass();
  async function ask(): Promise<void> {
    await button(page, 'Continue').click();
    await sheet.getByRole('button', { name: 'Inpaint' }).click();
  }
  await control.job('draw', [{ status: 'FAILED' }]);
  await button(page, 'Continue').click();
  // This waits until the sheet has arrived.
  await sheet.getByRole('textbox').click();
  await sheet.getByRole('textbox').fill('a red scarf');
  await page.mouse.click(200, 100);
  await sheet.getByRole('button', { name: 'Inpaint' }).click();
  await dismiss(page);
  await ask();
  await expect(button(page, 'Image 4')).toBeVisible();
  await expect(button(page, 'Done')).toBeEnabled({ timeout: 20_000 });
  expect(await control.posted('/image/inpaint')).toMatchObject([{ prompt: 'a red scarf' }, { prompt: 'a red scarf' }]);
});
