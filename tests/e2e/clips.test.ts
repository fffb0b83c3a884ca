import { expect, test } from './app.ts';
import { startDevServer } from './dev-server.ts';

const address = startDevServer();

test('a video is chosen, refused or cut', async ({ page }) => {
  await page.goto(address('/dev/media.html?section=clips'));
  const choose = async (file: Parameters<typeof page.setInputFiles>[1]) => {
    const asked = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: 'Choose a video' }).click();
    await (await asked).setFiles(file);
  };
  await choose({ name: 'notes.mp4', mimeType: 'video/mp4', buffer: Buffer.from('only a text') });
  await expect(page.getByText('Unsupported Video Format')).toBeVisible({ timeout: 20_000 });

  await choose('server/media/samples/lighthouse.mp4');
  await expect(page.getByText('4.0 s', { exact: true })).toBeVisible();
  await page.getByRole('slider', { name: 'Length' }).fill('1500');
  await page.getByRole('button', { name: 'Cut' }).click();
  await expect(page.getByLabel('The part')).toBeVisible({ timeout: 30_000 });
  await expect(page.getByText('480 × 720')).toHaveCount(2);
  await expect(page.getByText('1.5 s', { exact: true })).toHaveCount(2);
});
