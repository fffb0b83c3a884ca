import { type PreviewServer, preview } from 'vite';
import { expect, openHome, test } from './app.ts';

let server: PreviewServer;
test.use({
  serviceWorkers: 'allow',
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads it
  baseURL: async ({}, use) => {
    server = await preview({ preview: { port: 0 }, logLevel: 'error' });
    await use(server.resolvedUrls?.local[0]);
    await server.close();
  },
});

test('the app opens again when its server has gone, with the pictures that were seen', async ({ page }) => {
  await openHome(page);
  const cover = page.locator('img[src*="/media/covers/golden-hour.webp"]').first();
  const isDrawn = () => cover.evaluate((image: HTMLImageElement) => image.complete && image.naturalWidth > 0);
  await expect.poll(isDrawn).toBe(true);
  await page.evaluate(() => navigator.serviceWorker.ready);

  await server.close();
  await page.reload();
  await expect(cover).toBeVisible({ timeout: 20_000 });
  await expect.poll(isDrawn).toBe(true);
  expect(await page.evaluate(() => crossOriginIsolated)).toBe(true);
});
