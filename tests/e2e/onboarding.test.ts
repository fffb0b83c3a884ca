import type { Page } from '@playwright/test';
import { expect, test } from './app.ts';

// New here, but for what the system asks.
test.use({ settings: { sp_key_ump_show: true, request_notification: true } });

const goOn = (page: Page) => page.getByRole('button', { name: 'Continue' }).click({ timeout: 20_000 });
const heading = (page: Page, name: string) => page.getByRole('heading', { name });
const home = (page: Page) => page.getByRole('tab', { name: 'Home' });

test('a new user is greeted, told about privacy, asked for an interest, and comes home', async ({ page, control }) => {
  await page.goto('/');
  await expect(page.getByRole('img', { name: 'Vexa AI' }).first()).toBeVisible();
  await expect(heading(page, 'Welcome to Vexa AI!')).toBeVisible({ timeout: 20_000 });
  await expect
    .poll(() => page.locator('video').evaluate((clip: HTMLVideoElement) => clip.currentTime))
    .toBeGreaterThan(0);
  await page.reload();
  await goOn(page);
  await expect(heading(page, 'We value your privacy.')).toBeVisible();
  await goOn(page);
  await page.getByRole('button', { name: 'Step into a toy world' }).click();
  await expect(page.getByRole('status', { name: 'Loading' })).toBeVisible();
  await expect(home(page)).toBeVisible({ timeout: 20_000 });
  await expect.poll(() => control.told('AInewuser_prefer')).toContainEqual({ prefer: 'Step into a toy world' });
  await expect.poll(() => control.told('config_from_server')).toHaveLength(1);
  await page.reload();
  await expect(home(page)).toBeVisible({ timeout: 20_000 });
});

test('whoever leaves in the middle is not greeted again', async ({ page }) => {
  await page.goto('/');
  await goOn(page);
  await expect(heading(page, 'We value your privacy.')).toBeVisible();
  await page.goBack();
  // The way back leads out of the app.
  await expect(page).toHaveURL('about:blank');
  await page.goto('/');
  await expect(home(page)).toBeVisible({ timeout: 20_000 });
});

test('without a network the way is the same, with what comes with the app', async ({ page }) => {
  await page.route(/welcome\.mp4|:\d+\/config\//, (route) => route.abort());
  await page.goto('/');
  await expect(heading(page, 'Welcome to Vexa AI!')).toBeVisible({ timeout: 20_000 });
  await expect(page.locator('img[src*="img_welcome"]')).toBeVisible();
  await goOn(page);
  await expect(heading(page, 'We value your privacy.')).toBeVisible();
  await goOn(page);
  await expect(page.getByRole('button', { name: 'Step into a toy world' })).toBeVisible();
  await page.getByRole('button', { name: 'Explore More' }).click();
  await expect(home(page)).toBeVisible();
});

test('the backend may ask for a rating and name the first template', async ({ page, control }) => {
  // Its answer is a configuration, too, and would replace this one.
  await control.hold('/users/report_attribution');
  await page.goto('/');
  await expect(heading(page, 'Welcome to Vexa AI!')).toBeVisible({ timeout: 20_000 });
  const switches = { show_rate_page: true, init_model_id: '102' };
  await control.stream({ type: 'config', data: { config_code: 'rated', get_time: 4e12, config_object: switches } });
  await expect
    .poll(() => control.told('apply_setup'))
    .toContainEqual(expect.objectContaining({ config_code: 'rated' }));
  await goOn(page);
  await expect(heading(page, 'All set for you')).toBeVisible();
  await page.getByRole('button', { name: 'Not now' }).click();
  await goOn(page);
  await expect(home(page)).toBeVisible({ timeout: 20_000 });
  await expect.poll(() => control.told('config_from_server')).toEqual([{ is_from: true, config_code: 'rated' }]);
});
