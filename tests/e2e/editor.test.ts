import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { expect, test } from './app.ts';
import { startDevServer } from './dev-server.ts';
import { fingersOn } from './fingers.ts';

const addressOf = startDevServer();

async function openEditor(page: Page, photo: string) {
  await page.goto(addressOf(`dev/canvas.html?section=editor&photo=${photo}`));
  const numbers = page.getByLabel('numbers');
  await expect(numbers).toContainText('crop');
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

  /** The file that the editor hands out. */
  async function save(): Promise<Buffer> {
    await press('Export');
    const download = page.waitForEvent('download');
    await page.getByRole('link', { name: /^result/ }).click();
    return await sharp(await (await download).path()).toBuffer();
  }

  /** Where the part that is kept lies on the screen, when all stands still. */
  async function place() {
    await page.waitForTimeout(1500);
    const [, , width = 0, height = 0, scale = 0] = (await numbers.innerText()).match(/[\d.]+/g)?.map(Number) ?? [];
    await page.locator('main').evaluate((scroller) => scroller.scrollTo(0, 0));
    const canvas = await page.getByLabel('editor', { exact: true }).boundingBox();
    if (!canvas) throw new Error('There is no canvas.');
    const [middleX, middleY] = [canvas.x + canvas.width / 2, canvas.y + canvas.height / 2];
    return {
      x: middleX - (width * scale) / 2,
      y: middleY - (height * scale) / 2,
      width: width * scale,
      height: height * scale,
    };
  }

  return { press, save, place, numbers, fingers: (await fingersOn(page)).move };
}

type Place = Awaited<ReturnType<Awaited<ReturnType<typeof openEditor>>['place']>>;

/**
 * How far the colours of a saved picture are from those on the screen, from 0 to 255, when it is laid there. On the
 * photos with a fine grid, that is above 7 as soon as it lies two pixels of the screen beside its place.
 */
async function difference(page: Page, file: Buffer, place: Place): Promise<number> {
  const ratio = await page.evaluate(() => devicePixelRatio);
  const [x, y, width, height] = [place.x, place.y, place.width, place.height].map((value) => Math.round(value * ratio));
  const size = { width: width ?? 0, height: height ?? 0 };
  const shown = sharp(await page.screenshot()).extract({ left: x ?? 0, top: y ?? 0, ...size });
  const saved = sharp(file).resize({ ...size, fit: 'fill' });
  const [a, b] = await Promise.all(
    [shown, saved].map(async (picture) => {
      // The border of the crop window lies on the outermost pixels.
      const inner = { left: 12, top: 12, width: size.width - 24, height: size.height - 24 };
      const whole = await picture.removeAlpha().png().toBuffer();
      return sharp(whole).extract(inner).raw().toBuffer();
    }),
  );
  if (!a || !b) throw new Error('There is no picture.');
  return a.reduce((sum, value, index) => sum + Math.abs(value - (b[index] ?? 0)), 0) / a.length;
}

test('a saved cut is what stood in the window, also when the photo still springs back', async ({ page }) => {
  const { save, place, fingers } = await openEditor(page, 'grid 1500 x 2000');
  const { x, y } = await place();
  await fingers([
    [x, y],
    [x + 90, y + 140],
  ]);
  await fingers(
    [
      [150, 300],
      [120, 250],
    ],
    [
      [250, 350],
      [290, 420],
    ],
  );
  // Far beyond its edge.
  await fingers([
    [200, 350],
    [390, 560],
  ]);
  const file = await save();
  expect(await difference(page, file, await place())).toBeLessThan(7);
});

test('a saved picture has its frame, sticker and doodle where the screen shows them', async ({ page }) => {
  const { press, save, place, numbers, fingers } = await openEditor(page, 'grid 1500 x 2000');
  await press('Pack 20001');
  await expect(page.getByLabel('mode')).toHaveValue('frame');
  await press('Apply');
  await page.getByLabel('mode').selectOption('doodle');
  const { x, y, width, height } = await place();
  const [middleX, middleY] = [x + width / 2, y + height / 2];
  await fingers([
    [x + 50, y + 60],
    [middleX, y + 90],
    [x + 60, middleY],
  ]);
  await expect(numbers).toContainText('strokes 1');
  // Two fingers draw nothing.
  await fingers([[x + 50, y + 60]], [[x + 90, y + 60]]);
  await press('Sticker');
  await page.waitForTimeout(500);
  await fingers([
    [middleX + 60, middleY + 60],
    [middleX + 10, middleY + 90],
  ]);
  await fingers([
    [middleX, middleY],
    [middleX + 20, middleY + 40],
  ]);
  // Beside it, so that its handles go.
  await fingers([[x + 20, y + height - 20]]);
  await expect(numbers).toContainText('strokes 1');
  const file = await save();
  const rest = await place();
  expect(await difference(page, file, rest)).toBeLessThan(7);

  // What was made is kept for an editor on another screen, and by a sticker that can't be opened.
  await page.setViewportSize({ width: 500, height: 700 });
  await press('Reopen');
  await press('Broken sticker');
  await expect(page.getByRole('alert')).toBeVisible();
  expect((await save()).equals(file)).toBe(true);
});
