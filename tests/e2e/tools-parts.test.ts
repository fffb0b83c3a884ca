import type { Page } from '@playwright/test';
import { expect, openHome, test } from './app.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** Goes the user's way from the home page to the tool for hair. */
async function openHair(page: Page): Promise<void> {
  await openHome(page);
  const section = button(page, 'Quick Fixes');
  await page.mouse.move(200, 500);
  while (!(await section.count())) {
    await page.mouse.wheel(0, 500);
    await page.waitForTimeout(300);
  }
  await section.click();
  await button(page, 'New Hair AI Filter').click();
  const asked = page.waitForEvent('filechooser');
  await button(page, 'Photo Library').click();
  await (await asked).setFiles('tools/assets/photos/astronaut.webp');
}

/** The ring takes its time, also when the picture is there. */
const isMade = (page: Page) => expect(button(page, 'Done')).toBeEnabled({ timeout: 20_000 });

/** Runs the open tool and makes its picture the photo. */
async function apply(page: Page, look: string): Promise<void> {
  await button(page, look).click();
  await isMade(page);
  await button(page, 'Done').click();
  await expect(button(page, 'Undo')).toBeVisible();
}

test('one photo goes through hair and makeup, and back again', async ({ page, control }) => {
  await control.speed(20);
  await openHair(page);
  await apply(page, 'Silver');
  await button(page, 'Makeup').click();
  await apply(page, 'Red Lip');
  const draws = (await control.requests()).filter(({ path }) => path === '/draw');
  expect(draws.map(({ body }) => body)).toMatchObject([{}, { makeup_strength: 'middle' }]);

  await expect(button(page, 'Redo')).toBeDisabled();
  await button(page, 'Undo').click();
  await expect(button(page, 'Compare')).toBeVisible();
  await button(page, 'Undo').click();
  await expect(button(page, 'Compare')).toBeHidden();
  await expect(button(page, 'Undo')).toBeDisabled();
});

test('of eight pictures of a body the sixth is saved', async ({ page, control }) => {
  await control.speed(20);
  await openHair(page);
  await button(page, 'Cancel').click();
  await button(page, 'Body Contour').click();
  await button(page, 'Waist').click();
  await button(page, 'Create More').click();
  await button(page, 'Create More').first().click();
  await expect(button(page, 'Image 8')).toBeVisible();
  await button(page, 'Image 6').click();
  await isMade(page);
  const saved = page.waitForEvent('download');
  await button(page, 'Done').click();
  await button(page, 'Save').click();
  await saved;
  await expect
    .poll(async () => (await control.requests()).filter(({ path }) => path === '/draw/save_image_report'))
    .toMatchObject([{ query: { save_images_bin: '0100' } }]);
});
