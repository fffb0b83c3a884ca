import sharp from 'sharp';
import { expect, it } from 'vitest';
import { type Photo, resize } from '../base/photo.ts';
import { findRecipe } from '../recipes.ts';
import { UserPhoto } from '../user-photo.ts';

const size = { width: 240, height: 240 };
const portrait = UserPhoto.open('tools/assets/photos/astronaut.webp');
const draw = async (template: number, more: object = {}) => {
  const recipe = await findRecipe(String(template));
  const photo = await portrait;
  return recipe({ template, prompt: '', strength: 0.5, size, photo, others: [], variant: 0, seed: 1, ...more });
};

/** In bytes, on average. */
const difference = (a: Photo, b: Photo) =>
  a.data.reduce((sum, value, at) => sum + Math.abs(value - (b.data[at] as number)), 0) / a.data.length;

/** How hard edges are: the squares of the steps from pixel to pixel. */
const crispness = ({ data }: Photo) =>
  data.reduce((sum, value, at) => sum + (value - (data[at + 3] ?? value)) ** 2, 0) / data.length;

it.each([
  ['Paper Cut', 103],
  ['Stained Glass', 106],
  ['Woodblock', 111],
  ['Old Master', 113],
  ['Pixel Quest', 114],
  ['Pop Dots', 118],
  ['Watercolor', 119],
  ['Charcoal', 122],
  ['Toy World', 123],
  ['Comic Hero', 124],
])('%s goes from a hint to another picture, and has several', async (_, template) => {
  const own = await resize(await (await portrait).at(), size.width, size.height);
  const [hint, full, next] = [
    await draw(template, { strength: 0.1 }),
    await draw(template),
    await draw(template, { variant: 1 }),
  ];
  expect(full).toMatchObject(size);
  expect(difference(own, full)).toBeGreaterThan(20);
  expect(difference(own, hint)).toBeLessThan(difference(own, full) / 2);
  expect(difference(full, next)).toBeGreaterThan(15);
});

it('guesses no colours for a black and white photo: all of the picture has one tone', async () => {
  const photo = UserPhoto.from(
    await sharp('tools/assets/photos/astronaut.webp').flatten().grayscale().png().toBuffer(),
  );
  const { data } = await draw(124, { photo });
  const colours = new Set(Array.from({ length: data.length / 3 }, (_, at) => data.subarray(at * 3, at * 3 + 3).join()));
  expect(colours.size).toBeLessThanOrEqual(256);
});

it('draws the same picture finer when it is to be larger', async () => {
  const small = await draw(118, { size: { width: 700, height: 700 } });
  const large = await draw(118, { size: { width: 1400, height: 1400 } });
  expect(large).toMatchObject({ width: 1400, height: 1400 });
  expect(difference(small, await resize(large, 700, 700))).toBeLessThan(12);
  expect(crispness(large)).toBeGreaterThan(crispness(await resize(small, 1400, 1400)) * 1.3);
});
