import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { runFfmpeg } from '../../server/clips/ffmpeg.ts';
import { button, expect, openHome, startTemplate, test } from './app.ts';
import { fingersOn } from './fingers.ts';

const folder = mkdtempSync(join(tmpdir(), 'video-'));
process.on('exit', () => rmSync(folder, { recursive: true }));
const clip = join(folder, 'long.mp4');

test.beforeAll(async () => {
  const source = ['-f', 'lavfi', '-i', 'testsrc=size=1280x720:rate=25:duration=4'];
  await runFfmpeg(folder, [...source, '-c:v', 'libx264', '-preset', 'ultrafast', '-g', '25', 'short.mp4']);
  await runFfmpeg(folder, ['-stream_loop', '9', '-i', 'short.mp4', '-c', 'copy', 'long.mp4']);
});

test('a part is chosen, taken back and sent; back ends the cutting', async ({ page, control }) => {
  test.slow();
  await openHome(page);
  const asked = page.waitForEvent('filechooser');
  await startTemplate(page, 'Comic Film');
  await (await asked).setFiles(clip);
  // Both tips, once.
  for (const tip of ['TO ADJUST DURATION', 'TO START CREATING']) {
    await expect(page.getByText(tip)).toBeVisible({ timeout: 20_000 });
    await page.goBack();
    await expect(page.getByText(tip), 'back leaves a tip alone').toBeVisible();
    await button(page, 'Tap anywhere to continue').click();
    await expect(page.getByText(tip)).toHaveCount(0);
  }

  const length = page.locator('output');
  await expect(length).toHaveText('10s');
  const place = await page.locator('[data-edge=end]').boundingBox();
  const { move } = await fingersOn(page);
  const [x, y] = [(place?.x ?? 0) + 8, (place?.y ?? 0) + 28];
  await move([
    [x, y],
    [x - 60, y],
  ]);
  await expect(length).not.toHaveText('10s');
  const trimmed = Number.parseInt((await length.textContent()) ?? '', 10);
  await expect(button(page, 'Undo')).toBeEnabled();
  await page.waitForTimeout(400);
  await button(page, 'Undo').click();
  await expect(length).toHaveText('10s');
  await page.waitForTimeout(400);
  await move([
    [x, y],
    [x - 60, y],
  ]);
  await expect(length).toHaveText(`${trimmed}s`);
  await page.waitForTimeout(400);

  const [create, overlay] = [button(page, 'Create'), page.getByRole('status', { name: 'Loading' })];
  await create.click();
  await expect(overlay).toBeVisible();
  await page.goBack();
  await expect(overlay).toHaveCount(0);
  await expect(length).toHaveText(`${trimmed}s`);
  await create.click();
  await expect(page.getByText('Successfully launched new render.')).toBeVisible({ timeout: 60_000 });
  const orders = await control.posted('/render');
  expect(orders).toMatchObject([{ model_id: '311', cropped_width: 1024, cropped_height: 576 }]);
  expect(Math.floor(Number(orders[0]?.video_duration) / 1_000_000)).toBe(trimmed);
});
