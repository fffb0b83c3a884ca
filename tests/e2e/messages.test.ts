import type { Page } from '@playwright/test';
import { expect, openHome, test } from './app.ts';

const card = (page: Page) => page.getByRole('dialog').getByRole('button', { name: 'Evening sun for any photo' });

test.describe('with the cards of the week due', () => {
  test.use({
    settings: { sp_key_show_guide: true, sp_key_ump_show: true, request_notification: true, home_known: true },
  });

  test('a link leads to what it names, once, and nothing else is offered then', async ({ page }) => {
    await page.goto('/photo-lab/group/Trending');
    await expect(page.getByRole('heading', { name: 'Trending', level: 1 })).toBeVisible({ timeout: 20_000 });
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
    await expect(card(page)).toHaveCount(0);
    await page.reload();
    await expect(card(page)).toBeVisible({ timeout: 20_000 });
  });
});

test.describe('a message about a clip', () => {
  test.use({ serviceWorkers: 'allow', permissions: ['notifications'] });

  test('calls back whoever is elsewhere, and leaves others alone', async ({ page, context, control }) => {
    await openHome(page);
    await expect.poll(() => control.told('sse_connected')).toHaveLength(1);
    const notices = () =>
      page.evaluate(async () => {
        const worker = await navigator.serviceWorker.ready;
        return (await worker.getNotifications()).map(({ title }) => title);
      });
    expect(await notices()).toEqual([]);
    const send = (title: string) =>
      control.stream({ type: 'push', data: { title, data: { render_request_id: 'clip', draw_status: 'SUCCEED' } } });

    await send('In sight');
    // The next thing that the app hears shows that it has heard this.
    await control.stream({ type: 'config', data: { config_code: 'next', get_time: 4e12, config_object: {} } });
    await expect
      .poll(() => control.told('apply_setup'))
      .toContainEqual(expect.objectContaining({ config_code: 'next' }));
    await page.evaluate(() => Object.defineProperty(document, 'visibilityState', { value: 'hidden' }));
    await send('Your video is ready!');
    await expect.poll(notices).toEqual(['Your video is ready!']);
    await expect(page.getByRole('tab', { name: 'Home' })).toHaveAttribute('aria-selected', 'true');

    // What a tap does to the worker.
    const worker = context.serviceWorkers()[0] ?? (await context.waitForEvent('serviceworker'));
    await worker.evaluate(`registration.getNotifications().then(([notification]) => {
      dispatchEvent(new NotificationEvent('notificationclick', { notification }));
    })`);
    await expect(page.getByRole('tab', { name: 'Asset' })).toHaveAttribute('aria-selected', 'true');
    await expect.poll(notices).toEqual([]);
  });
});

test('a page of the web starts a template; the app gives it nothing else', async ({ page }) => {
  await openHome(page);
  const leadsThere = page.getByRole('button', { name: 'Chase the light' });
  await leadsThere.click();
  const web = page.frameLocator('iframe');
  const start = web.getByRole('button', { name: 'Northern Lights' });
  await expect(start).toBeVisible();
  const origin = await start.evaluate(() => [self.origin, document.defaultView?.crossOriginIsolated]);
  expect(origin).toEqual(['null', false]);
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(start).toHaveCount(0);

  await leadsThere.click();
  await start.click();
  await expect(page.getByText('Choose Photo')).toBeVisible();
  await expect(start).toHaveCount(0);
});

const waysHome = {
  closing: (page: Page) => page.getByRole('button', { name: 'Back' }).click(),
  'a reload': (page: Page) => page.reload(),
};
for (const [way, goHome] of Object.entries(waysHome)) {
  test(`after links on a page of the web and ${way}, the back key is the app's`, async ({ page }) => {
    // A step back that leads nowhere is given up after this time, and taken again.
    await page.addInitScript(() => {
      const wait = window.setTimeout;
      const impatient = (run: TimerHandler, ms?: number, ...args: unknown[]) =>
        ms === 5000 ? 0 : wait(run, ms, ...args);
      window.setTimeout = impatient as typeof setTimeout;
    });
    await page.route('https://web.example/*', (route) =>
      route.fulfill({
        contentType: 'text/html',
        body: `<center><h1>${route.request().url()}</h1><a href="next">Next</a>`,
      }),
    );
    await page.goto('/?url=https://web.example/first');
    const web = page.frameLocator('iframe');
    const entry = () => page.evaluate(() => navigation.currentEntry?.index);
    await web.getByRole('heading', { name: 'first' }).click({ timeout: 20_000 });
    await expect.poll(entry, 'one for each open page').toBe(2);

    await web.getByRole('link').click();
    await expect(web.getByRole('heading', { name: 'next' })).toBeVisible();
    await goHome(page);
    await expect.poll(entry, { timeout: 20_000 }).toBe(1);
  });
}
