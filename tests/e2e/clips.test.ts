import type { Page } from '@playwright/test';
import { expect, test } from './app.ts';
import { startDevServer } from './dev-server.ts';

const address = startDevServer();

async function choose(page: Page, file: Parameters<Page['setInputFiles']>[1]): Promise<void> {
  const asked = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Choose a video' }).click();
  await (await asked).setFiles(file);
}

test('a file that is no video is refused', async ({ page }) => {
  await page.goto(address('/dev/media.html?section=clips'));
  await choose(page, { name: 'notes.mp4', mimeType: 'video/mp4', buffer: Buffer.from('only a text') });
  await expect(page.getByText('Unsupported Video Format')).toBeVisible({ timeout: 30_000 });
});

for (const threads of ['with', 'without']) {
  test(`a part is cut out of a video in a page ${threads} threads`, async ({ page }) => {
    await page.route('**/dev/media.html*', async (route) => {
      const response = await route.fetch();
      const headers = response.headers();
      if (threads === 'without') delete headers['cross-origin-opener-policy'];
      await route.fulfill({ response, headers });
    });
    await page.goto(address('/dev/media.html?section=clips'));
    expect(await page.evaluate(() => crossOriginIsolated)).toBe(threads === 'with');
    await choose(page, 'server/media/samples/lighthouse.mp4');
    await expect(page.getByText('4.0 s', { exact: true })).toBeVisible();
    await page.getByRole('slider', { name: 'Length' }).fill('1500');
    await page.getByRole('button', { name: 'Cut' }).click();
    await expect(page.getByLabel('The part')).toBeVisible({ timeout: 30_000 });
    await expect(page.getByText('480 × 720')).toHaveCount(2);
    await expect(page.getByText('1.5 s', { exact: true })).toHaveCount(2);
  });
}
