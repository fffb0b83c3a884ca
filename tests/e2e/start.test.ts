import { expect, openHome, test } from './app.ts';

test('a new user sees the splash page, is greeted once and comes home', async ({ page }) => {
  await page.goto('/');
  await expect(page.getByRole('img', { name: 'Vexa AI' }).first()).toBeVisible();
  await openHome(page);
  await page.reload();
  await expect(page.getByRole('button', { name: 'Continue' })).toBeHidden();
});
