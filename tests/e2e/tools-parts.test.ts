import type { Page } from '@playwright/test';
import { button, choosePhoto, expect, openHome, openQuickFixes, test } from './app.ts';

/** Goes the user's way from the home page to the tool for hair. */
async function openHair(page: Page): Promise<void> {
  await openHome(page);
  await openQuickFixes(page);
  await button(page, 'New Hair AI Filter').click();
  await choosePhoto(page);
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
  expect(await control.posted('/draw')).toMatchObject([{}, { makeup_strength: 'middle' }]);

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
  await button(page, 'Cancel').dblclick();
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
