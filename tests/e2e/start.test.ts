import { expect, openHome, test } from './app.ts';

test('a new user sees the splash page, is greeted once and comes home', async ({ page }) => {
  await page.goto('/');
  await expect(page.getByRole('img', { name: 'Vexa AI' }).first()).toBeVisible();
  await openHome(page);
  await page.reload();
  const home = page.getByRole('tab', { name: 'Home' });
  const greeting = page.getByRole('button', { name: 'Continue' });
  await expect(home.or(greeting)).toBeVisible({ timeout: 20_000 });
  await expect(greeting).toBeHidden();
});
