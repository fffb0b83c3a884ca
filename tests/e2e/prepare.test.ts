import type { Locator, Page } from '@playwright/test';
import sharp from 'sharp';
import { button, choosePhoto, expect, openHome, startTemplate, test } from './app.ts';
import { fingersOn } from './fingers.ts';

/** A photo whose colours tell the place. */
function photo(width: number, height: number, blue: number): Promise<Buffer> {
  const pixels = Buffer.alloc(width * height * 3);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const cell = [Math.floor((x / width) * 24) * 10, Math.floor((y / height) * 24) * 10, blue];
      pixels.set(cell, (y * width + x) * 3);
    }
  }
  return sharp(pixels, { raw: { width, height, channels: 3 } })
    .jpeg({ quality: 95 })
    .toBuffer();
}

async function pick(page: Page, opener: Locator, buffer: Buffer): Promise<void> {
  await opener.click();
  await choosePhoto(page, { name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

/** Every tenth pixel of the inner part, since frames have round corners and buttons. */
async function colours(picture: Buffer): Promise<Buffer> {
  const whole = await sharp(picture).resize(516, 774, { fit: 'fill' }).removeAlpha().png().toBuffer();
  return sharp(whole).extract({ left: 40, top: 130, width: 440, height: 600 }).resize(44, 60).raw().toBuffer();
}

test('of a couple, the backend gets just what the two frames show', async ({ page, control }) => {
  await page.route(/\/config\/models\//, async (route) => {
    const response = await route.fetch();
    const templates: Record<string, unknown>[] = await response.json();
    const json = templates.map((each) => (each.model_name === 'Golden Hour' ? { ...each, model_type: 2 } : each));
    await route.fulfill({ response, json });
  });
  await openHome(page);
  await startTemplate(page, 'Golden Hour');
  await pick(page, button(page, 'Choose Photo').last(), await photo(1600, 1200, 60));
  await pick(page, button(page, 'Choose 2nd Photo').last(), await photo(900, 2000, 200));

  const { move } = await fingersOn(page);
  const frames = button(page, 'Remove Image').locator('../..');
  await expect(frames).toHaveCount(2);
  const places = await Promise.all([frames.first(), frames.last()].map((frame) => frame.boundingBox()));
  for (const [index, place] of places.entries()) {
    if (!place) throw new Error('There is no frame.');
    const [x, y] = [place.x + place.width / 2, place.y + place.height / 2];
    await move([
      [x, y],
      [x + (index ? 10 : 55), y - (index ? 60 : 10)],
    ]);
  }
  await page.waitForTimeout(800);
  const shown = await Promise.all(
    places.map((place) => page.screenshot({ clip: place ?? { x: 0, y: 0, width: 1, height: 1 } }).then(colours)),
  );

  await button(page, 'Generate').click();
  await button(page, 'Got it').click();
  const keyOf = async () =>
    (await control.requests()).map(({ body }) => Object(body).cropped_image_key).find((key) => key !== undefined);
  await expect.poll(keyOf, { timeout: 20_000 }).toBeTruthy();
  const upload = await (await page.request.get(`/media/uploads/${await keyOf()}`)).body();
  const { width, height } = await sharp(upload).metadata();
  expect([width, height]).toEqual([1032, 774]);
  for (const [index, expected] of shown.entries()) {
    const half = await sharp(upload)
      .extract({ left: index * 516, top: 0, width: 516, height: 774 })
      .png()
      .toBuffer();
    const drawn = await colours(half);
    const difference = drawn.reduce((sum, value, place) => sum + Math.abs(value - (expected[place] ?? 0)), 0);
    expect(difference / drawn.length).toBeLessThan(3);
  }
});
