import type { Page } from '@playwright/test';
import { expect, test } from './app.ts';
import { startDevServer } from './dev-server.ts';
import { fingersOn } from './fingers.ts';

const address = startDevServer();

/** A viewer of the trial page, with a photo to look at. */
async function openViewer(page: Page, name: string, photo: string) {
  await page.goto(address(`/dev/canvas.html?section=viewers&photo=${encodeURIComponent(photo)}`));
  const section = page.locator('div:has(> small)').filter({ has: page.getByText(name, { exact: true }) });
  // With these texts come new lines, which shift what is below.
  await expect(page.getByLabel('place').last()).not.toBeEmpty();
  const frame = section.locator('div').first();
  await frame.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const box = await frame.boundingBox();
  if (!box) throw new Error('There is no viewer.');
  return {
    section,
    fingers: await fingersOn(page),
    at: (x: number, y: number) => [box.x + x, box.y + y] as const,
    /** Where the photo's corner lies, and how wide one of its pixels is. */
    place: section.getByLabel('place'),
  };
}

/** The photo of 4000 x 3000 as it is seen first; its place lies between two pixels. */
const whole = /^0, 10[56], 0.103$/;
const closeLook = 'PhotoView: a close look, faces to choose from';

test('fingers zoom a photo and move it; it comes to rest with its edge at the edge', async ({ page }) => {
  const { fingers, at, place } = await openViewer(page, closeLook, 'grid 4000 x 3000');
  await expect(place).toHaveText(whole);
  await fingers.move([at(186, 260), at(126, 260)], [at(226, 260), at(286, 260)]);
  await expect(place).toHaveText('-618, -358, 0.412');
  await fingers.move([at(10, 260), at(400, 260)]);
  await fingers.move([at(10, 260), at(400, 260)]);
  await expect(place).toHaveText('0, -358, 0.412');
  await fingers.move([at(6, 260), at(196, 260)], [at(406, 260), at(216, 260)]);
  await expect(place).toHaveText(whole);
  await fingers.move([at(196, 260), at(6, 260)], [at(216, 260), at(406, 260)]);
  await expect(place).toHaveText(/, 0.824$/);
});

test('a double tap comes closer and goes back, a tap on a face looks at it', async ({ page }) => {
  const { section, fingers, at, place } = await openViewer(page, closeLook, 'three faces');
  await expect(section).toContainText('3 faces, chosen: none', { timeout: 30_000 });
  await fingers.doubleTap(at(10, 500));
  await expect(place).toHaveText(/, 0.433$/);
  await fingers.doubleTap(at(10, 500));
  await expect(place).toHaveText('0, 3, 0.343');
  await fingers.move([at(100, 120)]);
  await expect(section).not.toContainText('none');
  await expect(place).toHaveText(/, 0.8\d\d$/);
});

test('the largest face is chosen by itself while all can be seen; a tap looks at it', async ({ page }) => {
  const { section, fingers, at, place } = await openViewer(page, 'PhotoView: a choice of faces', 'three faces');
  await expect(section).toContainText('chosen: 1', { timeout: 30_000 });
  await expect(place).toHaveText('0, 3, 0.343');
  await fingers.move([at(100, 120)]);
  await expect(place).toHaveText('0, 0, 0.687');
});

test('a finger turns the pages, but first moves a zoomed photo to its edge', async ({ page }) => {
  const { section, fingers, at, place } = await openViewer(page, 'PhotoPages', 'grid 4000 x 3000');
  async function rest() {
    const isMoving = () =>
      page.evaluate(() => document.getAnimations().some(({ playState }) => playState === 'running'));
    await expect.poll(isMoving).toBe(false);
  }
  async function swipe(from: number, to: number) {
    await fingers.move([at(from, 260), at(to, 260)]);
    await rest();
  }
  await expect(place).toHaveText(whole);
  await swipe(350, 50);
  await expect(section).toContainText('Page 2 of 9');
  await swipe(50, 350);
  await expect(section).toContainText('Page 1 of 9');

  await fingers.doubleTap(at(206, 260));
  await expect(place).toHaveText(/, 0.217$/);
  await swipe(350, 150);
  await expect(section).toContainText('Page 1 of 9');
  await expect(place).toHaveText(/^-427,/);
  await swipe(400, 20);
  await expect(section).toContainText('Page 2 of 9');
  await swipe(50, 350);
  await expect(place).toHaveText(whole);

  await section.getByRole('button', { name: 'Last', exact: true }).click();
  // Playwright would scroll to a button on the move, and the next swipe miss the pages.
  await rest();
  await fingers.press(section.getByRole('button', { name: 'A button' }));
  await expect(section).toContainText('A button on a page: 1');
  await swipe(50, 350);
  await expect(section).toContainText('Page 8 of 9');
  // There is no photo that could hold the finger.
  await swipe(50, 350);
  await expect(section).toContainText('Page 7 of 9');
});

test('a tap right after a swipe counts', async ({ page }) => {
  const { section, fingers, at, place } = await openViewer(page, 'PhotoPages', 'grid 4000 x 3000');
  await expect(place).toHaveText(whole);
  for (const [button, page] of [
    ['Last', 9],
    ['First', 1],
    ['Last', 9],
    ['First', 1],
  ] as const) {
    await fingers.move([at(250, 260), at(150, 260)]);
    await fingers.press(section.getByRole('button', { name: button, exact: true }));
    await expect(section).toContainText(`Page ${page} of 9`);
  }
});

test('a lens shows what the finger covers, never below it', async ({ page }) => {
  const { section, fingers, at } = await openViewer(page, 'MagnifiedCanvas', 'grid 4000 x 3000');
  const lens = section.locator('canvas').first();
  const [left, top] = at(0, 0);
  await expect(section).toContainText('Photo: loaded');
  await expect(lens).toBeHidden();
  await fingers.drag([at(200, 300), at(300, 400)]);
  await expect.poll(() => lens.boundingBox()).toMatchObject({ x: left + 16, y: top + 16 });
  await fingers.lift();
  await expect(lens).toBeHidden();
  await fingers.drag([at(100, 100), at(1, 1)]);
  await expect.poll(() => lens.boundingBox()).toMatchObject({ x: left + 412 - 16 - 96, y: top + 16 });
});

for (const [photo, place] of [
  ['20000 x 100', /, 0.165$/],
  ['1 x 1', /, 650.000$/],
  ['damaged', '0, 0, 1.000'],
  ['gone', '0, 0, 1.000'],
] as const) {
  test(`looks at an odd photo: ${photo}`, async ({ page }) => {
    const viewer = await openViewer(page, closeLook, photo);
    await expect(viewer.section.locator('canvas:last-of-type + *')).toHaveCount(typeof place === 'string' ? 1 : 0);
    await viewer.fingers.doubleTap(viewer.at(206, 260));
    await expect(viewer.place).toHaveText(place);
  });
}
