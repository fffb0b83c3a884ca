/*
 * Runs Drawing on files in a temporary folder, with one photo and one wish each: once on a known
 * picture spoiled by noise and a quarter turn, once on text instead of an image.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, expect, it } from 'vitest';
import { Drawing } from './drawing.ts';

const data = mkdtempSync(join(tmpdir(), 'studio-'));
afterAll(() => rmSync(data, { recursive: true }));

const wishes = { template: 0, prompt: '', strength: 0.5 };
const drawingOf = (name: string, bytes: Uint8Array | string) => {
  const file = join(data, name);
  writeFileSync(file, bytes);
  return new Drawing({ recipe: '/highres/photo', photos: [{ path: '', file: async () => file }], wishes: [wishes] });
};

const size = { width: 300, height: 200 };
/**
 * Brings an image of whatever size to 300 by 200 RGB, so that a result twice as large can be
 * compared value by value.
 */
const pixels = (image: string | Buffer) =>
  sharp(image)
    .resize({ ...size, fit: 'fill' })
    .removeAlpha()
    .raw()
    .toBuffer();
const distance = (a: Uint8Array, b: Uint8Array) =>
  Math.sqrt(a.reduce((sum, value, at) => sum + (value - (b[at] ?? 0)) ** 2, 0) / a.length);

it('makes a noisy photo that lies on its side twice as large, and closer to what it was', async () => {
  const truth = await pixels('tools/assets/photos/coffee.webp');
  // Noise from -30 to 30, the same on every run.
  const noisy = truth.map((value, at) => Math.min(255, Math.max(0, value + (((at * 7919) % 61) - 30))));
  // Stored as 200 by 300, with orientation 6 telling readers to turn it back clockwise.
  const photo = sharp(noisy, { raw: { ...size, channels: 3 } })
    .rotate(-90)
    .withMetadata({ orientation: 6 });
  const drawing = drawingOf('noisy', await photo.jpeg({ quality: 95 }).toBuffer());
  await drawing.run();
  const file = (await drawing.finished[0]?.file()) ?? '';
  // The size is that of the stored pixels, whatever an orientation tag says, so the result itself
  // has to be upright.
  expect(await sharp(file).metadata()).toMatchObject({ width: 600, height: 400, format: 'jpeg' });
  expect(distance(await pixels(file), truth)).toBeLessThan(distance(noisy, truth) * 0.8);
});

it('says why a damaged photo gives no picture', async () => {
  const drawing = drawingOf('damaged', 'no photo');
  await expect(drawing.run()).rejects.toThrow("can't be read");
  expect(drawing.finished).toEqual([]);
});
