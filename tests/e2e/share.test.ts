import type { Locator, Page } from '@playwright/test';
import { button, type Control, expect, openHome, startTemplate, test } from './app.ts';
import { fingersOn } from './fingers.ts';

/** Two quick taps count as one. */
async function tap(target: Locator): Promise<void> {
  await target.page().waitForTimeout(350);
  await target.click();
}

/** Draws four pictures, which are the photo itself: so they are there at once. */
async function openResults(page: Page, control: Control): Promise<void> {
  await control.speed(10_000);
  await openHome(page);
  await startTemplate(page, 'Golden Hour');
  await expect(button(page, 'Demo').first()).toBeVisible();
  // The sheet is still coming up.
  await page.waitForTimeout(600);
  await button(page, 'Demo').first().click();
  await button(page, 'Generate').click();
  await button(page, 'Got it').click();
  await expect(button(page, 'Save')).toBeEnabled({ timeout: 20_000 });
}

const eventsOf = async (control: Control, wanted: RegExp) =>
  (await control.journal())
    .filter(({ service, call }) => service === 'mainAnalytics' && call === 'track')
    .map(({ args }) => String(args[0]))
    .filter((name) => wanted.test(name));

test('a photo turns into its picture in a clip, which stays mute and is shared; a link shows both', async ({
  page,
  control,
}) => {
  await page.addInitScript(() => {
    const shared: string[] = [];
    Object.assign(window, { shared });
    Object.assign(navigator, {
      canShare: () => true,
      async share({ files = [], text = '' }: ShareData) {
        shared.push(`${files[0]?.type} ${text}`);
        if (shared.length === 1) throw new DOMException('', 'AbortError');
      },
    });
  });
  await openResults(page, control);
  const dialog = page.getByRole('dialog');
  const clip = dialog.locator('video');
  const isMuted = () => clip.evaluate((video: HTMLVideoElement) => video.muted);
  await tap(button(page, 'Share'));
  await tap(button(dialog, 'Compare'));
  await page.evaluate(() => {
    navigator.clipboard.writeText = async (text) => void Object.assign(window, { copied: text });
  });
  await tap(button(dialog, 'Copy'));
  await expect(page.getByText('Copied!')).toBeVisible();
  const link = await page.evaluate(() => (window as unknown as { copied: string }).copied.split(' ').at(-1));
  const friend = await page.context().newPage();
  await friend.goto(link ?? '');
  for (const name of ['Before', 'After']) {
    await expect
      .poll(() => friend.getByAltText(name).evaluate((image: HTMLImageElement) => image.naturalWidth))
      .toBeGreaterThan(99);
  }
  await friend.close();

  await tap(button(dialog, 'Video'));
  await expect(button(dialog, 'TikTok')).toBeVisible({ timeout: 40_000 });
  expect([await isMuted(), await clip.evaluate((video: HTMLVideoElement) => video.duration)]).toEqual([
    false,
    expect.closeTo(5, 0),
  ]);
  await tap(button(dialog, 'Sound'));
  await tap(button(dialog, 'Back'));
  await tap(button(page, 'Share'));
  await expect(button(dialog, 'TikTok')).toBeVisible({ timeout: 2000 });
  expect(await isMuted()).toBe(true);

  for (const app of ['TikTok', 'Instagram']) await tap(button(dialog, app));
  const shared = () => page.evaluate(() => (window as unknown as { shared: string[] }).shared);
  await expect.poll(shared).toEqual(['video/mp4 #Looking in the brell like WOW!! #VexaAI', 'video/mp4 ']);
  // A second look at the clip is told, a second making is none.
  const events = ['draw_vclick', 'draw_vsuccess', 'AIDAUuser_vmute', 'draw_vclick', 'draw_vshare', 'draw_vshare'];
  await expect.poll(() => eventsOf(control, /^(draw_v|AIDAUuser_vmute)/)).toEqual(events);
});

test('a picture keeps its frame and its stickers, and is decorated on from there', async ({ page, control }) => {
  await openResults(page, control);
  const dialog = page.getByRole('dialog');
  const isReady = () => expect(page.locator('main[aria-busy="true"]')).toHaveCount(0);
  /** The shape of the picture on the page, and its colors from place to place. */
  const look = () =>
    dialog.locator('img[src^="blob:"]').evaluate(async (image: HTMLImageElement) => {
      await image.decode();
      const context = new OffscreenCanvas(24, 24).getContext('2d') as OffscreenCanvasRenderingContext2D;
      context.drawImage(image, 0, 0, 24, 24);
      return { shape: image.naturalWidth / image.naturalHeight, colors: [...context.getImageData(0, 0, 24, 24).data] };
    });

  await tap(button(page, 'Share'));
  await tap(button(dialog, 'Decorate').first());
  await tap(button(page, 'Instant'));
  await isReady();
  await tap(page.getByRole('tab', { name: 'Sticker' }));
  await tap(button(page, 'heart'));
  const { move } = await fingersOn(page);
  await expect(button(page, 'heart')).not.toHaveAttribute('aria-busy');
  await move([
    [260, 180],
    [200, 330],
  ]);
  await tap(button(page, 'Done'));
  await expect(button(dialog, 'Edit')).toBeVisible();
  const first = await look();
  expect(first.shape).toBeCloseTo(1800 / 2190, 2);
  const isHeart = (red: number, at: number, all: number[]) => at % 4 === 0 && red - (all[at + 1] ?? 0) > 130;
  expect(first.colors.some(isHeart)).toBe(true);

  await tap(button(dialog, 'Edit'));
  await expect(button(page, 'Done')).toBeEnabled();
  await tap(button(page, 'Back'));
  await tap(button(page, 'Cancel'));
  await tap(button(page, 'Done'));
  await expect(button(dialog, 'Edit')).toBeVisible();
  const second = await look();
  expect(Math.max(...second.colors.map((value, at) => Math.abs(value - (first.colors[at] ?? 0))))).toBeLessThan(16);
});

test('a large copy stands beside its picture, also after a full queue and a failure; both are saved', async ({
  page,
  control,
}) => {
  await openResults(page, control);
  const places = page.getByRole('button', { name: /^Golden Hour \d$/ });
  const enlarge = async () => {
    await tap(button(page, 'HD'));
    await tap(button(page, 'Try it now'));
  };
  await tap(button(page, 'Save'));
  await expect(page.getByText(/Click here to/)).toBeVisible();
  await tap(button(page, 'Got it'));

  await control.answer({ path: '/highres', status: 429, body: { code: 40013 }, headers: { 'retry-after': '30' } });
  await control.job('draw', [{ status: 'RENDERING' }, { status: 'FAILED' }]);
  await enlarge();
  await expect(page.getByText('The queue is full')).toBeVisible();
  await tap(button(page, 'Got it'));
  await expect(places).toHaveCount(4);
  await enlarge();
  await expect(page.getByText('Service Exception')).toBeVisible();
  await expect(places.first()).toHaveAttribute('aria-current', 'true');
  await tap(button(page, 'Retry'));
  await expect(places.nth(1)).toHaveText('HD', { timeout: 20_000 });
  await expect(places.nth(1)).toHaveAttribute('aria-current', 'true');
  await tap(button(page, 'Save'));
  await expect(button(page, 'Save')).toHaveCount(0);

  const reports = (await control.requests()).filter(({ path }) => path === '/draw/save_image_report');
  expect(reports.map(({ query }) => query.save_images_bin)).toEqual(['1000', '1000']);
  expect(new Set(reports.map(({ query }) => query.draw_request_id)).size).toBe(2);
  const events = [
    ...['all_draw_success', 'r_save_click', 'draw_savesuccess'],
    ...['HD_start', 'HD_click', 'HD_failed', 'HD_start', 'HD_click', 'HD_failed'],
    ...['HD_click', 'HD_success', 'all_draw_success', 'r_save_click'],
  ];
  await expect.poll(() => eventsOf(control, /^(draw_savesuccess|r_save_click|HD_|all_draw)/)).toEqual(events);
});

test('saved photos are found again, newest first; they are looked at, deleted and made once more', async ({
  page,
  control,
  baseURL,
}) => {
  const covers = ['golden-hour', 'woodblock', 'old-master'].map((name) => `${baseURL}/media/covers/${name}.webp`);
  await control.job('draw', [{ status: 'SUCCEED', generated_image_addresses: covers }]);
  await openResults(page, control);
  const places = page.getByRole('button', { name: /^Golden Hour \d$/ });
  for (const place of [0, 1, 2]) {
    await tap(places.nth(place));
    await tap(button(page, 'Save'));
    await expect(button(page, 'Save')).toHaveCount(0);
    if (place === 0) await tap(button(page, 'Got it'));
  }
  await tap(button(page, 'Back'));
  await tap(page.getByRole('tab', { name: 'Asset' }));
  const photos = page.locator('main').getByRole('button', { name: 'Golden Hour', exact: true });
  await expect(photos).toHaveCount(3);

  await tap(photos.first());
  const { move } = await fingersOn(page);
  await move([
    [300, 400],
    [60, 400],
  ]);
  const remove = async () => {
    await tap(button(page, 'Delete'));
    await tap(page.getByRole('dialog').getByRole('button', { name: 'Delete' }));
    await expect(page.getByRole('dialog')).toHaveCount(0);
  };
  // The middle one makes way for the last, and that for the first.
  await remove();
  await remove();
  await tap(button(page, 'Generate Again'));
  await expect(button(page, 'Demo').first()).toBeVisible();
  await page.keyboard.press('Escape');
  await remove();
  await expect(page.getByText('No photos yet')).toBeVisible();
});
