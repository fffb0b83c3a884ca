/*
 * Draws whole pictures from sample photos through the recipes and checks what can be measured in
 * them: how far pixels moved, how many faces are found, which photos are refused. Photos that the
 * samples don't offer, such as a street with a passer-by, a grey portrait or two people side by
 * side, are put together in a temporary folder first. Bounds are loose, since they tell a changed
 * picture from an unchanged one and not one exact result from another.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, expect, it } from 'vitest';
import { type Photo, resize, toSharp } from '../base/photo.ts';
import { cutOut } from '../places/in-place.ts';
import { findRecipe } from '../recipes.ts';
import { Refusal } from '../refusal.ts';
import { UserPhoto } from '../user-photo.ts';

const data = mkdtempSync(join(tmpdir(), 'away-'));
afterAll(() => rmSync(data, { recursive: true }));

const size = { width: 192, height: 256 };
const portrait = 'tools/assets/photos/astronaut.webp';
/**
 * What a test passes last wins over these defaults, even an undefined. Variant and seed stay the
 * same otherwise, so two calls differ only in what the test names.
 */
const draw = async (template: number, file: string, more: object = {}) => {
  const recipe = await findRecipe(String(template));
  const photo = await UserPhoto.open(file);
  return recipe({ template, prompt: '', strength: 0.5, size, photo, others: [], variant: 0, seed: 1, ...more });
};

/** How much two pictures differ on average, in bytes, within a piece of them given in shares. */
function difference(a: Photo, b: Photo, piece: readonly number[] = []): number {
  // A piece is left, top, right and bottom as shares from 0 to 1; none means the whole picture. At
  // 192 by 256, the corner up to 0.2 covers columns 0 to 38 and rows 0 to 51, so 39 * 52 * 3 =
  // 6084 bytes are averaged.
  const [x0 = 0, y0 = 0, x1 = 1, y1 = 1] = piece;
  let [sum, count] = [0, 0];
  for (let y = Math.floor(y0 * a.height); y < y1 * a.height; y++)
    for (let x = Math.floor(x0 * a.width); x < x1 * a.width; x++)
      for (let part = 0; part < 3; part++, count++) {
        // One index serves both pictures, so they must have the same width, and the second at
        // least the height of the first.
        const at = (y * a.width + x) * 3 + part;
        sum += Math.abs((a.data[at] as number) - (b.data[at] as number));
      }
  return sum / count;
}
const corner = [0, 0, 0.2, 0.2];

it('takes somebody away, further the stronger it is; the face stays', async () => {
  const own = await resize(await (await UserPhoto.open(portrait)).at(), size.width, size.height, 'cover');
  // The second call keeps the default strength of 0.5. If it moves the corner by 80 on average,
  // the weak one has to stay below 40.
  const [hint, full] = [await draw(109, portrait, { strength: 0.1 }), await draw(109, portrait)];
  expect(full).toMatchObject(size);
  expect(difference(own, full, corner)).toBeGreaterThan(60);
  expect(difference(own, hint, corner)).toBeLessThan(difference(own, full, corner) / 2);
  const face = [0.4, 0.15, 0.55, 0.35];
  expect(difference(own, full, face)).toBeLessThan(difference(own, full, corner) / 2);
});

it.each([
  ['another picture of the row', 101, { variant: 1 }],
  ['other words', 132, { prompt: 'under water' }],
  ['another number', 131, { age: 7 }],
])('gives another picture for %s', async (_, template, more) => {
  expect(difference(await draw(template, portrait), await draw(template, portrait, more))).toBeGreaterThan(1);
});

it('has a campfire and balloons for somebody only, and company for two', async () => {
  await expect(draw(128, 'tools/assets/photos/coffee.webp')).rejects.toThrow(Refusal);
  await expect(draw(131, 'tools/assets/photos/coffee.webp')).rejects.toThrow(Refusal);
  // Both refusals are told by their words, as one portrait can fail for more than one reason.
  await expect(draw(127, portrait)).rejects.toThrow('at least two');
  await expect(draw(129, portrait)).rejects.toThrow('one photo of each');
});

it.each([
  ['a snow globe', 130],
  ['a crystal ball', 135],
])('has %s for a photo of anything', async (_, template) => {
  expect(await draw(template, 'tools/assets/photos/coffee.webp')).toMatchObject(size);
});

it('leaves behind who only came into the photo by chance', async () => {
  const file = join(data, 'street.png');
  const near = sharp(portrait).resize(500, 500);
  const far = await sharp(portrait).resize(180, 180).png().toBuffer();
  // The strip added on the left makes the picture 680 wide and 500 high. The small figure of 180
  // fits into it exactly, from row 320 down to the lower edge.
  const street = near.extend({ left: 180, background: '#8a9aa8' }).flatten();
  await sharp(await street.png().toBuffer())
    .composite([{ input: far, left: 0, top: 320 }])
    .toFile(file);
  const photo = await UserPhoto.open(file);
  const people = await cutOut(photo);
  expect(await photo.faces()).toHaveLength(2);
  expect(people?.faces).toHaveLength(1);
  // The remainder by the width of 680 is the column, so this keeps the left 120 columns, well
  // inside the strip of the small figure. If nobody was cut out, the 1 makes the check below fail.
  const left = people?.mask.filter((_, at) => at % 680 < 120) ?? [1];
  expect(Math.max(...left)).toBeLessThan(0.2);
});

it('gives people from a black and white photo colours, and leaves the place its own', async () => {
  const file = join(data, 'grey.png');
  await sharp(portrait).flatten().grayscale().toFile(file);
  const { data: bytes, width } = await draw(101, file);
  const colourAt = (x: number, y: number) => {
    const at = (Math.round(y * size.height) * width + Math.round(x * size.width)) * 3;
    // Red less blue is 0 in any grey, above 0 in warm colours and below 0 in cold ones. Skin has
    // to be warm, while the place may lean either way, hence the absolute value there.
    return (bytes[at] as number) - (bytes[at + 2] as number);
  };
  expect(colourAt(0.48, 0.28)).toBeGreaterThan(25);
  expect(Math.abs(colourAt(0.04, 0.4))).toBeGreaterThan(40);
});

it('changes a photo without people as a whole', async () => {
  const file = 'tools/assets/photos/coffee.webp';
  const own = await resize(await (await UserPhoto.open(file)).at(), size.width, size.height, 'cover');
  expect(difference(own, await draw(109, file))).toBeGreaterThan(12);
});

it('joins two people who came side by side', async () => {
  const file = join(data, 'two.png');
  const half = await resize(await (await UserPhoto.open(portrait)).at(), 344, 516, 'cover');
  const one = await toSharp(half).png().toBuffer();
  // The canvas is as wide as both halves, 2 * 344 = 688, so they cover it and meet without a gap.
  const two = toSharp({ width: 688, height: 516, data: new Uint8ClampedArray(688 * 516 * 3) });
  writeFileSync(
    file,
    await two
      .composite([
        { input: one, left: 0, top: 0 },
        { input: one, left: 344, top: 0 },
      ])
      .png()
      .toBuffer(),
  );
  const made = join(data, 'made.png');
  // Here undefined replaces the default size, so the recipe is given none. The result goes through
  // a file because faces are looked for in an opened photo.
  await toSharp(await draw(129, file, { size: undefined }))
    .png()
    .toFile(made);
  expect(await (await UserPhoto.open(made)).faces()).toHaveLength(2);
});
