import type { Page } from '@playwright/test';
import { button, type Control, choosePhoto, expect, openHome, test } from './app.ts';

/** Each open page with tools keeps its files in one. */
const foldersOfEditors = (page: Page) =>
  page.evaluate(async () => {
    const cache = await (await navigator.storage.getDirectory()).getDirectoryHandle('cache');
    let count = 0;
    for await (const _ of (await cache.getDirectoryHandle('editors')).keys()) count++;
    return count;
  });

/** How the backend was asked to enhance the photo. */
const orders = async (control: Control) => (await control.posted('/highres/photo')).map((body) => body.highres_type);

test("the enhancer on home's page leads to a saved picture", async ({ page, control }) => {
  await control.speed(20);
  await openHome(page);
  await button(page, 'Enhancer').first().click();
  await choosePhoto(page);

  await control.job('draw', [{ status: 'RENDERING' }]);
  await button(page, 'Anime').click();
  await expect(page.getByRole('progressbar')).toBeVisible();
  await page.goBack();
  await button(page, 'Discard').click();
  await expect(page.getByRole('progressbar')).toBeHidden();

  for (const style of ['Realistic', 'Anime', 'Realistic']) {
    await button(page, style).click();
    await expect(button(page, 'Redraw')).toBeEnabled();
  }
  expect(await orders(control)).toEqual([1, 2, 1]);
  await button(page, 'Redraw').click();
  await expect(button(page, 'Redraw')).toBeEnabled();

  const saved = page.waitForEvent('download');
  await button(page, 'Save').click();
  expect((await saved).suggestedFilename()).toMatch(/^VexaAI_\d+\.\w+$/);
  await expect(page.getByText('Saved Successfully')).toBeVisible();
  expect(await orders(control)).toEqual([1, 2, 1, 2]);
  const reports = (await control.requests()).filter(({ path }) => path === '/draw/save_image_report');
  expect(reports).toMatchObject([{ query: { save_images_bin: '1000' } }]);

  expect(await foldersOfEditors(page)).toBe(1);
  await button(page, 'Cancel').click();
  await expect(button(page, 'Text to Video')).toBeVisible();
  await expect.poll(() => foldersOfEditors(page)).toBe(0);
});
