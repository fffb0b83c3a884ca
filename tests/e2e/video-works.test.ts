import { Control, expect, test } from './app.ts';
import { startDevServer } from './dev-server.ts';

const inPage = '/tests/e2e/video-works.page.ts';
const addressOf = startDevServer();

test('a clip goes on after a reload, is made once, and plays', async ({ page, context }) => {
  const address = addressOf('');
  await context.addCookies([{ name: 'trial', value: 'video-works', url: address }]);
  const control = new Control(page, address);
  await control.speed(4);
  await page.goto(address);
  await page.getByRole('button', { name: 'Continue' }).click({ timeout: 20_000 });
  // The address of its clip runs out once.
  const isStarted = await page.evaluate(
    async (path) => (await import(path)).startClip('A lighthouse #expired'),
    inPage,
  );
  expect(isStarted).toBe(true);
  await page.reload();
  expect(await page.evaluate(async (path) => (await import(path)).playClip(), inPage)).toEqual({
    works: 1,
    length: 4,
    originDuration: 4000,
    containsAudio: true,
  });
  await page.getByRole('button', { name: 'Review', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Your video is ready!' })).toBeHidden();

  // A request that the reload cut off is sent again; the backend knows it by its order.
  const orders = (await control.requests()).filter(({ method, path }) => method === 'POST' && path === '/render');
  expect(new Set(orders.map(({ body }) => (body as { order_id: string }).order_id)).size).toBe(1);
  const told = (await control.journal()).map(({ service, args }) => `${service} ${args[0]}`);
  for (const event of ['video_success', 'video_review']) {
    expect(told.filter((entry) => entry === `mainAnalytics ${event}`)).toHaveLength(1);
  }
});
