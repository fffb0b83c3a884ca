import type { Page } from '@playwright/test';
import { type Control, expect, test } from './app.ts';

const known = { sp_key_show_guide: true, sp_key_ump_show: true, request_notification: true, home_known: true };
const dialog = (page: Page) => page.getByRole('dialog');
const events = async (control: Control) =>
  (await control.journal()).filter(({ call }) => call === 'track').map(({ args }) => args[0]);

test.describe('a new user', () => {
  test.use({ settings: {} });

  const told = async (control: Control) =>
    (await control.journal()).filter(({ call }) => ['setConsent', 'trackPartnerSharing'].includes(call));

  test('grants what they allow, and nothing before or beside it', async ({ page, control }) => {
    await page.goto('/');
    const form = dialog(page).filter({ hasText: 'Your data, your choice' });
    await expect(form).toBeVisible({ timeout: 20_000 });
    await page.keyboard.press('Escape');
    await page.reload();
    await form.getByRole('switch', { name: 'Measure how you use the app' }).click({ timeout: 20_000 });
    expect(await told(control)).toEqual([]);
    await form.getByRole('button', { name: 'Save my choice' }).click();
    await expect(form).toHaveCount(0);
    const choice = { analyticsStorage: true, adStorage: false, adPersonalization: false, adUserData: false };
    const sharing = [
      ['google_dma', 'eea', '1'],
      ['google_dma', 'ad_personalization', '0'],
      ['google_dma', 'ad_user_data', '0'],
    ];
    await expect.poll(() => told(control)).toMatchObject([{ args: [choice] }, { args: [{ granular: sharing }] }]);

    await control.reset();
    await page.reload();
    await expect.poll(() => told(control), { timeout: 20_000 }).toMatchObject([{ args: [choice] }]);
    await expect(page.getByRole('button', { name: 'Continue' })).toBeVisible();
    await expect(form).toHaveCount(0);
  });
});

test.describe('a fourth start with everything due', () => {
  test.use({ settings: { ...known, sp_key_app_launch: 3 } });

  test('offers one thing after the other, and the next start none of them', async ({ page, control }) => {
    const config = { config_code: 'a', get_time: 1, is_attribution: true, is_default: false };
    const body = { ...config, config_object: { ad_switch: false, init_model_id: '109' } };
    await control.answer({ path: '/users/report_attribution', times: 2, status: 200, body });
    // Home must know for whom it is before it offers anything.
    await control.hold('/config/v4');
    const isKnown = page.waitForResponse('**/users/report_attribution*');
    await page.goto('/');
    await isKnown;
    await control.release('/config/v4');
    for (const [text, close] of [
      ['Northern Lights', undefined],
      ['Turn on notifications', 'Not now'],
      ['Evening sun for any photo', 'Cancel'],
    ] as const) {
      await expect(dialog(page).filter({ hasText: text })).toBeVisible({ timeout: 20_000 });
      await expect(dialog(page)).toHaveCount(1);
      if (close) await dialog(page).getByRole('button', { name: close }).first().click();
      else await page.keyboard.press('Escape');
    }
    await expect(dialog(page)).toHaveCount(0);

    // Of a newer version the app hears only when nothing else is due.
    await page.route('**/config/v4*', async (route) => {
      const response = await route.fetch();
      const json = await response.json();
      json.app_version_info.current_version = '99';
      await route.fulfill({ response, json });
    });
    await page.reload();
    await expect.poll(() => events(control), { timeout: 20_000 }).toContain('version_update_show');
    await expect(dialog(page)).toHaveCount(0);
  });
});

test.describe('the cards of the week', () => {
  test.use({ settings: { ...known, sp_key_app_launch: 1 } });

  test("are closed by a phone's back key, though nobody has touched the app", async ({ page }) => {
    // To the browser, Escape is that key. To the app it would be one of a keyboard.
    await page.addInitScript(() => addEventListener('keydown', (event) => event.stopImmediatePropagation(), true));
    await page.goto('/');
    await expect(dialog(page)).toBeVisible({ timeout: 20_000 });
    await page.keyboard.press('Escape');
    await expect(dialog(page)).toHaveCount(0);
    await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
  });

  test('turn in a circle, and a tap opens what the one in view shows', async ({ page, control }) => {
    await page.goto('/');
    const card = (title: string) => dialog(page).getByRole('button', { name: title });
    await expect(card('Evening sun for any photo')).toBeVisible({ timeout: 20_000 });
    // The first one gives way by itself.
    await expect(card('A weekend on the moon')).toBeVisible();
    await card('A weekend on the moon').click();
    const chosen = { service: 'mainAnalytics', call: 'track', args: ['draw_choosetype', { model_id: 115 }] };
    await expect.poll(() => control.journal()).toContainEqual(expect.objectContaining(chosen));
  });
});
