import type { Page } from '@playwright/test';
import { button, type Control, expect, openHome, startTemplate, test } from './app.ts';

const places = (page: Page) => page.getByRole('button', { name: /^Northern Lights \d+$/ });
const ad = (page: Page) => page.getByRole('dialog').filter({ hasText: 'An ad would be shown here.' });
const calls = async (control: Control, name: string) =>
  (await control.journal()).filter(({ call, args }) => call === name || args[0] === name).length;

/** Ads come two seconds after a draw has begun. Here they wait until the test has begun all of its draws. */
function holdAds(): void {
  const wait = window.setTimeout;
  const held: (() => void)[] = [];
  let isHeld = true;
  const holding = (run: () => void, ms?: number, ...args: unknown[]) =>
    ms === 2000 && isHeld ? held.push(run) : wait(run, ms, ...args);
  window.setTimeout = holding as typeof setTimeout;
  addEventListener('let-ads-come', () => {
    isHeld = false;
    for (const run of held) run();
  });
}

async function switchAdsOn(control: Control): Promise<void> {
  const switches = { ad_switch: true, init_model_id: '-1' };
  const before = await calls(control, 'apply_setup');
  await control.stream({ type: 'config', data: { config_code: 'ads', get_time: 4e12, config_object: switches } });
  await expect.poll(() => calls(control, 'apply_setup')).toBeGreaterThan(before);
}

/** Goes the way to a photo's first draw. */
async function draw(page: Page): Promise<void> {
  await startTemplate(page, 'Northern Lights');
  await page.getByText('Demo').first().click();
  await button(page, 'Generate').click();
  await button(page, 'Got it').click();
  await expect(places(page)).toHaveCount(4);
}

test.beforeEach(async ({ page, control }) => {
  // Its answer is a configuration, too, and would replace the one with ads.
  await control.hold('/users/report_attribution');
  await control.speed(100);
  for (let draws = 0; draws < 4; draws++) await control.job('draw', [{ status: 'SUCCEED' }]);
  const config = await (await page.request.get('/config/v4')).json();
  // No template asks anything before it is drawn once more.
  const body = { ...config, imagination_models: [] };
  await control.answer({ path: '/config/v4', times: 9, status: 200, body });
  await page.addInitScript(holdAds);
  await openHome(page);
});

test('three draws share one ad, and their pictures are there when it closes', async ({ page, control }) => {
  await draw(page);
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });
  await switchAdsOn(control);
  for (const count of [8, 12, 16]) {
    await places(page).first().click();
    await button(page, 'Redraw').click();
    await expect(places(page)).toHaveCount(count);
  }
  await page.evaluate(() => dispatchEvent(new Event('let-ads-come')));
  await expect(ad(page)).toBeVisible();
  await page.goBack();
  await expect(ad(page)).toBeVisible();
  await expect(ad(page).getByRole('button', { name: 'Cancel' })).toBeVisible();
  await page.goBack();
  await expect(ad(page)).toHaveCount(0);
  for (const place of [4, 8, 12]) {
    await places(page).nth(place).click();
    await expect(button(page, 'Save')).toBeEnabled();
  }
  expect(await calls(control, 'showInterstitial')).toBe(1);
});

test('an ad that can not be shown keeps no picture back', async ({ page, control }) => {
  await page.route('**/AdView*', (route) => route.abort());
  await switchAdsOn(control);
  await draw(page);
  await page.evaluate(() => dispatchEvent(new Event('let-ads-come')));
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });
  await expect.poll(() => calls(control, 'adsnotready_inter')).toBe(2);
});
