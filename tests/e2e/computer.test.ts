import type { Locator } from '@playwright/test';
import { expect, openHome, test } from './app.ts';

test.use({ viewport: { width: 1440, height: 900 }, isMobile: false, hasTouch: false });

const placeOf = async (part: Locator) => {
  const { x, y, width, height } = (await part.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  return { x, y, width, height: Math.round(height) };
};

/** To the left, farther than a list would spring back from, and without a fling. */
async function drag(part: Locator): Promise<void> {
  const { x, y, width, height } = await placeOf(part);
  const { mouse } = part.page();
  await mouse.move(x + width / 2, y + height / 2);
  await mouse.down();
  await mouse.move(x - 0.1 * width, y + height / 2, { steps: 4 });
  await part.page().waitForTimeout(100);
  await mouse.up();
}

test('with a mouse the app is a column in the middle, to be dragged like a phone', async ({ page }) => {
  await openHome(page);
  const banner = page.getByRole('button', { name: 'A film from one line' });
  const next = page.getByRole('button', { name: 'Trending now' });
  const column = { x: 505, width: 430 };
  await expect.poll(() => placeOf(banner)).toEqual({ ...column, y: 0, height: 365 });
  await drag(banner);
  await expect.poll(() => placeOf(next)).toMatchObject(column);

  const card = page.getByRole('button', { name: 'Golden Hour' }).first();
  await card.scrollIntoViewIfNeeded();
  await drag(card);
  await expect.poll(async () => (await placeOf(card)).x).toBeLessThan(column.x - 60);

  await next.click();
  await expect(page.getByRole('heading', { name: 'Trending', level: 1 })).toBeVisible();
  await page.goBack();
  await expect.poll(() => placeOf(next)).toMatchObject(column);
  await page.goBack();
  const toast = await placeOf(page.getByText('Press again to exit.'));
  expect(toast.x).toBeGreaterThan(column.x);
  expect(toast.x + toast.width).toBeLessThan(column.x + column.width);
});

test('Escape closes what is open, and a photo can be dropped', async ({ page }) => {
  await openHome(page);
  const menu = page.getByRole('button', { name: 'Make a Wish' });
  await page.getByRole('button', { name: 'More', exact: true }).click();
  await menu.click();
  const wish = page.getByRole('textbox');
  await wish.fill('More cats');
  // It ends the writing, closes the page, and then the menu.
  await page.keyboard.press('Escape');
  await expect(wish).toHaveValue('More cats');
  await page.keyboard.press('Escape');
  await expect(wish).toHaveCount(0);
  await expect(menu).toBeEnabled();
  await page.keyboard.press('Escape');
  await expect(menu.and(page.locator(':not([inert] *)'))).toHaveCount(0);

  await page.getByRole('button', { name: 'Enhancer' }).first().click();
  const dataTransfer = await page.evaluateHandle(async () => {
    const canvas = new OffscreenCanvas(300, 300);
    canvas.getContext('2d')?.fillRect(0, 0, 300, 300);
    const files = new DataTransfer();
    files.items.add(new File([await canvas.convertToBlob()], 'photo.png', { type: 'image/png' }));
    return files;
  });
  await page.getByRole('heading', { name: 'Choose Photo' }).dispatchEvent('drop', { dataTransfer });
  await expect(page.getByRole('button', { name: 'Realistic' })).toBeVisible();
});
