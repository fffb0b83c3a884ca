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
