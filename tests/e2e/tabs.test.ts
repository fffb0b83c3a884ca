import type { Page } from '@playwright/test';
import { expect, openHome, test } from './app.ts';

const otherTab = (page: Page) => page.getByText('Vexa AI is open in another tab.');

test('the newest tab has the app; the older one says so and takes it back at a tap', async ({ page, context }) => {
  await openHome(page);
  const second = await context.newPage();
  await second.goto('/');
  await expect(otherTab(page)).toBeVisible();
  // The user is known: after the splash page nobody greets them again.
  await expect(second.getByRole('tab', { name: 'Home' })).toBeVisible({ timeout: 15_000 });

  const third = await context.newPage();
  await Promise.all([third.goto('/'), second.waitForEvent('load')]);
  await expect(otherTab(second)).toBeVisible();
  await page.getByRole('button', { name: 'Continue here' }).click();
  await expect(otherTab(third)).toBeVisible();
  await expect(otherTab(page)).toBeHidden();
});

test('a tapped notification that leads to the older tab brings the app along', async ({ page, context }) => {
  await openHome(page);
  const second = await context.newPage();
  await second.goto('/');
  await expect(otherTab(page)).toBeVisible();
  // What the worker does to the tab that it brings to the front.
  const tap = () => navigator.serviceWorker.dispatchEvent(new MessageEvent('message', { data: { nav_id: '2' } }));
  await page.evaluate(tap);
  await expect(page.getByRole('tab', { name: 'Asset' })).toHaveAttribute('aria-selected', 'true', { timeout: 20_000 });
  await expect(otherTab(second)).toBeVisible();
});

test('without a private file system the app says what is missing', async ({ page }) => {
  // As at an insecure address, such as that of a computer in the same network.
  await page.addInitScript(() => {
    Object.defineProperty(navigator, 'storage', { value: undefined });
    Object.defineProperty(crypto, 'randomUUID', { value: undefined });
  });
  await page.goto('/');
  await expect(page.getByText('this browser offers no private file system')).toBeVisible();
});
