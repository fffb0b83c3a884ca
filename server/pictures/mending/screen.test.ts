/*
 * Checks that a pattern of dots is averaged into tones, while a photo without one, or with
 * stripes, comes back as the same object.
 */
import sharp from 'sharp';
import { expect, it } from 'vitest';
import { readPhoto } from '../base/photo.ts';
import { withoutScreen } from './screen.ts';

it('brings the dots of a printed picture together, and leaves blinds and photos as they are', async () => {
  const photo = await readPhoto(await sharp('tools/assets/photos/camera.webp').flatten().png().toBuffer());
  const { width } = photo;
  const changed = (change: (value: number, x: number, y: number) => number) => {
    const data = photo.data.map((value, at) => change(value, Math.floor(at / 3) % width, Math.floor(at / 3 / width)));
    return { ...photo, data };
  };
  // Both waves come round after 6 pixels along a row and down a column, within the 3 to 16 that
  // are searched.
  const printed = changed((value, x, y) =>
    value > 128 + 60 * (Math.cos(((x + y) * Math.PI) / 3) + Math.cos(((x - y) * Math.PI) / 3)) ? 230 : 40,
  );
  const blinds = changed((value, _, y) => (y % 8 < 4 ? value : 220));
  expect(withoutScreen(photo)).toBe(photo);
  expect(withoutScreen(blinds)).toBe(blinds);
  const inks = (data: Uint8ClampedArray) => new Set(data).size;
  // The threshold leaves only 40 and 230; averaging has to bring back tones between them.
  expect([inks(printed.data), inks(withoutScreen(printed).data) > 60]).toEqual([2, true]);
});
