import sharp, { type Sharp } from 'sharp';
import { expect, it } from 'vitest';
import { isColourless } from '../base/colourless.ts';
import { readPhoto } from '../base/photo.ts';
import { unfaded } from './fading.ts';

it.each<[string, boolean, (photo: Sharp) => Sharp]>([
  ['a brown print with deep shadows has no colours', true, (photo) => photo.tint('#a07040')],
  [
    'a colour print that has faded and turned yellow has',
    false,
    (photo) => photo.linear([0.55, 0.5, 0.4], [85, 65, 50]),
  ],
  [
    'a grey photo with something small in colour has',
    false,
    (photo) =>
      photo
        .grayscale()
        .toColourspace('srgb')
        .composite([{ input: { create: { width: 40, height: 30, channels: 3, background: '#e0a020' } } }]),
  ],
])('%s', async (_, expected, old) => {
  const print = old(sharp('tools/assets/photos/coffee.webp').flatten().modulate({ saturation: 0.5 }));
  expect(isColourless(await readPhoto(await print.png().toBuffer()))).toBe(expected);
});

it.each([
  ['pale shadows below bright lights are a mood, and stay', 0.74, 62, false],
  ['where lights are missing too, a photo has faded', 0.5, 62, true],
])('%s', async (_, contrast, pale, changes) => {
  const print = sharp('tools/assets/photos/astronaut.webp').flatten().linear(contrast, pale);
  const photo = await readPhoto(await print.png().toBuffer());
  const made = await unfaded(photo, [], false);
  expect(made.data.some((value, at) => Math.abs(value - (photo.data[at] as number)) > 20)).toBe(changes);
});
