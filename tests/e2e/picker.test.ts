import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, type Page, test } from '@playwright/test';
import sharp from 'sharp';
import { chromium } from '../chromium.ts';
import { startDevServer } from './dev-server.ts';

const addressOf = startDevServer();
const folder = mkdtempSync(join(tmpdir(), 'picker-'));
process.on('exit', () => rmSync(folder, { recursive: true }));
const person = sharp('tools/assets/photos/astronaut.webp');
const landscape = sharp({ create: { width: 800, height: 600, channels: 3, background: '#3a7' } });

/** Writes a file to choose and gives its path. */
function file(name: string, content: Buffer | string): string {
  writeFileSync(join(folder, name), content);
  return join(folder, name);
}

// A camera that shows a face, again and again.
const frame = await person.clone().resize(640, 480, { fit: 'contain' }).jpeg().toBuffer();
const film = file('face.mjpeg', Buffer.concat(Array(30).fill(frame)));
const executablePath = chromium();
test.use({
  launchOptions: {
    ...(executablePath && { executablePath }),
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${film}`,
    ],
  },
});

test.beforeEach(async ({ page }) => {
  await page.goto(addressOf('dev/media.html?section=picker'));
});

const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** Taps a sample, once the overlay over the last one has gone: a second try would scroll it out of sight. */
async function tapSample(page: Page, place: 'first' | 'last'): Promise<void> {
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await page.getByText('Demo')[place]().click();
}

/** Taps what opens the system's files, and chooses there. */
async function choose(page: Page, opener: string, paths: string | string[]): Promise<void> {
  const files = page.waitForEvent('filechooser');
  await tap(page, opener);
  await (await files).setFiles(paths);
}

const result = async (page: Page) => {
  await expect(page.getByRole('dialog')).toHaveCount(0, { timeout: 20_000 });
  const lines = ((await page.locator('output').textContent()) ?? '').split('\n');
  return lines.map((line) => JSON.parse(line) as { path: string; width: number; height: number; faces?: unknown[] });
};

test('a new user adds photos and picks one, which comes first the next time; a single one is picked at once', async ({
  page,
}) => {
  const photos = [
    file('one.jpg', await person.jpeg().toBuffer()),
    file('broken.jpg', 'Not a photo'),
    file('two.jpg', await landscape.jpeg().toBuffer()),
  ];
  await tap(page, 'Any photo');
  await expect(page.getByText('Demo')).toHaveCount(2);
  await choose(page, 'Add Your Photos', photos);
  await expect(page.getByText('Image Load Error')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Add Your Photos' })).toHaveText('');
  await page.getByRole('button', { name: '2', exact: true }).click();
  expect(await result(page)).toMatchObject([{ path: expect.stringContaining('import_') }]);

  await tap(page, 'Any photo');
  const recent = page.getByRole('dialog').locator('button:has(> canvas)');
  await expect(recent).toHaveCount(1);
  await recent.click();
  expect(await result(page)).toHaveLength(1);

  await tap(page, 'Any photo');
  await choose(page, 'Add Your Photos', file('three.jpg', await landscape.clone().negate().jpeg().toBuffer()));
  expect(await result(page)).toMatchObject([{ width: 800, height: 600 }]);
});

test('a folder becomes an album', async ({ page }) => {
  mkdirSync(join(folder, 'Summer'), { recursive: true });
  file('Summer/beach.jpg', await landscape.clone().jpeg().toBuffer());
  file('Summer/notes.txt', 'No photo, and no reason to complain.');
  await tap(page, 'Any photo');
  await page.getByRole('tab', { name: 'Album' }).click();
  await choose(page, 'Add a Folder', join(folder, 'Summer'));
  await page.getByRole('button', { name: 'Summer' }).click();
  await page.getByRole('heading', { name: 'Summer' }).locator('..').getByRole('button', { name: '1' }).click();
  expect(await result(page)).toMatchObject([{ width: 800, height: 600 }]);
});

test('the camera takes a photo, in which a face is found', async ({ page }) => {
  await tap(page, 'A face');
  await tap(page, 'Camera');
  await page.getByRole('button', { name: 'Camera', exact: true }).last().click();
  await tap(page, 'Done');
  expect(await result(page)).toMatchObject([{ width: 640, height: 480, faces: [{}] }]);
});

test('what can’t be used is refused in words, and the picker stays open', async ({ page }) => {
  const photo = await person.clone().jpeg().toBuffer();
  const refusals = [
    [file('damaged.jpg', photo.subarray(0, 2000)), 'Image Load Error'],
    [file('empty.jpg', ''), 'Image Load Error'],
    [file('text.jpg', 'Not a photo'), 'Image Load Error'],
    [file('photo.heic', '\0\0\0\u0018ftypheic\0\0\0\0mif1heic'), 'Image Load Error'],
    [file('dot.png', await landscape.clone().resize(1, 1).png().toBuffer()), 'Photo is too small'],
    [
      file('line.png', await landscape.clone().resize(20_000, 100, { fit: 'fill' }).png().toBuffer()),
      'Photo is too small',
    ],
    [file('landscape.jpg', await landscape.clone().jpeg().toBuffer()), 'No face detected, please try another photo'],
  ] as const;
  await tap(page, 'A face');
  for (const [path, message] of refusals) {
    await choose(page, 'Photo Library', path);
    await expect(page.getByText(message), path).toBeVisible({ timeout: 20_000 });
    await expect(page.getByText(message)).toBeHidden();
  }
  await choose(page, 'Photo Library', file(`it's "mine" 写真 фото.jpg`, photo));
  expect(await result(page)).toMatchObject([{ faces: [{}] }]);
});

test('a photo is not blamed when what looks for faces can’t be loaded', async ({ page, context }) => {
  await context.route('**/models/*', (route) => route.abort());
  await tap(page, 'A face');
  await tapSample(page, 'first');
  await expect(page.getByText('Network Error. Please try again.')).toBeVisible({ timeout: 20_000 });
  await context.unroute('**/models/*');
  await tapSample(page, 'first');
  expect(await result(page)).toMatchObject([{ faces: [{}] }]);
});

test('a full disk refuses a photo, not the picker', async ({ page, context }) => {
  await tap(page, 'Any photo');
  const session = await context.newCDPSession(page);
  const limit = (quotaSize?: number) =>
    session.send('Storage.overrideQuotaForOrigin', {
      origin: new URL(page.url()).origin,
      ...(quotaSize && { quotaSize }),
    });
  await limit(1);
  const photo = file('photo.jpg', await person.clone().jpeg().toBuffer());
  await choose(page, 'Photo Library', photo);
  await expect(page.getByText('Image Load Error')).toBeVisible();
  await limit();
  await choose(page, 'Photo Library', photo);
  expect(await result(page)).toHaveLength(1);
});

test('two photos are chosen one by one and can be taken back', async ({ page }) => {
  await tap(page, 'Two faces');
  await tapSample(page, 'first');
  await expect(page.getByRole('button', { name: 'Next' })).toBeDisabled();
  await tapSample(page, 'last');
  await page.getByRole('button', { name: 'Remove Image' }).first().click();
  await expect(page.getByRole('button', { name: 'Next' })).toBeDisabled();
  await tapSample(page, 'first');
  await tap(page, 'Next');
  expect((await result(page)).map(({ path }) => path.slice(-5))).toEqual(['2.jpg', '1.jpg']);
});
