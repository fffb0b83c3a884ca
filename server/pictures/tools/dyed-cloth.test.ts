/*
 * Dyes small synthetic grey pictures and checks the lightness of single pixels in the result. Each
 * test takes a photo and its mask from `clothOf`, hands both to `dyedCloth`, and reads the outcome
 * with `lightAt`. Nothing is loaded from disk.
 */
import { expect, test } from 'vitest';
import type { Photo } from '../base/photo.ts';
import { seen } from '../base/seen.ts';
import { ofHex } from './colours.ts';
import { dyedCloth } from './dyed-cloth.ts';

const [width, height, tall] = [240, 240, 80];

/** Cloth with a fold from top to bottom, between a white wall and a black ceiling. */
function clothOf(light: number, fold: number, glove = light): [Photo, Float32Array] {
  const [data, worn] = [new Uint8ClampedArray(width * height * 3).fill(240), new Float32Array(width * height)];
  for (let at = 0; at < worn.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    if (y < 8) data.fill(8, at * 3, at * 3 + 3);
    if (x < 30 || x >= 210 || y < 30) continue;
    worn[at] = 1;
    // The fold is brightest at x = 80 and darkest near x = 118, where 38 / 12 is about π.
    const own = y > 170 && x > 150 ? glove : light + fold * Math.cos((x - 80) / 12);
    data.fill(own, at * 3, at * 3 + 3);
  }
  return [{ data, width, height }, worn];
}

const lightAt = ({ data }: Photo, x: number, y: number) => seen(data, (y * width + x) * 3)[0];

test.each([
  ['black', 24, 6],
  ['white', 215, 20],
])('%s cloth has the colour of its dye, and folds', (_, light, fold) => {
  const green = ofHex('#0d5a40');
  const [photo, worn] = clothOf(light, fold);
  const made = dyedCloth(photo, tall, worn, green);
  // Crest and trough of one fold: their mean cancels it and leaves the dye's own lightness.
  const [lit, dark] = [lightAt(made, 80, 120), lightAt(made, 118, 120)];
  expect(Math.abs((lit + dark) / 2 - green[0])).toBeLessThan(0.08);
  expect(lit - dark).toBeGreaterThan(0.03);
});

test('white gloves to a black dress are dyed as dark as the dress', () => {
  // The gloves are 59 × 69 of 180 × 210 worn pixels, about a ninth, so the median lightness stays
  // the dress's.
  const [photo, worn] = clothOf(24, 3, 230);
  const made = dyedCloth(photo, tall, worn, ofHex('#0d5a40'));
  expect(lightAt(made, 180, 205) - lightAt(made, 80, 120)).toBeLessThan(0.2);
});

test('in a dark room a deep colour is still seen', () => {
  const [photo, worn] = clothOf(60, 6);
  // Cloth falls to about 15 and the wall to 60.
  const dark = { ...photo, data: photo.data.map((value) => value / 4) };
  const made = dyedCloth(dark, tall, worn, ofHex('#0d6c4b'));
  expect(lightAt(made, 100, 120)).toBeGreaterThan(0.3);
});
