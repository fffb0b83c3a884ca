/*
 * Builds films from real photos and checks them by the mean colour of small patches, compared
 * between two films or two moments, so no exact frames are needed. One portrait is prepared before
 * the tests, together with a sheet that holds it twice, and both buffers are shared. A helper
 * orders the films; another draws a frame into a fresh array and averages a patch.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { Way } from '../ways.ts';
import { clipSize, type PhotoFilm } from './film.ts';
import { photoFilm } from './photo-film.ts';

const astronaut = join(import.meta.dirname, '../../../tools/assets/photos/astronaut.webp');
const coffee = join(import.meta.dirname, '../../../tools/assets/photos/coffee.webp');
const folder = mkdtempSync(join(tmpdir(), 'photo-film-'));
let tall: Buffer;
let pair: Buffer;

beforeAll(async () => {
  // JPEG has no transparency, so see-through parts are filled with a bright colour first. Cropping
  // from the top keeps the head.
  const photo = sharp(astronaut).flatten({ background: '#e8e4dc' }).resize(480, 640, { fit: 'cover', position: 'top' });
  tall = await photo.jpeg().toBuffer();
  const sheet = sharp({ create: { width: 960, height: 640, channels: 3, background: '#fff' } });
  // The mirrored copy starts at 480, the width of the first, so halving the 960 wide sheet gives
  // one person on each side.
  const both = [
    { input: tall, left: 0, top: 0 },
    { input: await sharp(tall).flop().toBuffer(), left: 480, top: 0 },
  ];
  pair = await sharp(await sheet.composite(both).png().toBuffer()).toBuffer();
});

afterAll(() => rmSync(folder, { recursive: true }));

/** The mean colour of a part of a frame, in shares of its sides. */
function colourAt({ size, draw }: PhotoFilm, second: number, across: number, down: number): number[] {
  const pixels = new Int32Array(size.width * size.height);
  draw(second, pixels);
  const sums = [0, 0, 0];
  const reach = 20;
  for (let y = -reach; y < reach; y++)
    for (let x = -reach; x < reach; x++) {
      // The patch must stay 20 pixels away from the left and right sides, or the index runs into a
      // neighbouring row.
      const at = Math.round(down * size.height + y) * size.width + Math.round(across * size.width + x);
      // Sheets write red first, so it is the lowest byte: shifts of 0, 8 and 16 give red, green
      // and blue.
      for (let part = 0; part < 3; part++) sums[part] = (sums[part] ?? 0) + (((pixels[at] ?? 0) >> (8 * part)) & 255);
    }
  return sums.map((sum) => Math.round(sum / (2 * reach) ** 2));
}

const film = (picture: Buffer, way: Way, isPair = false, sentence = '') =>
  photoFilm({ picture, way, isPair, sentence, seconds: 4 });

// Shapes are held at 16:9 and 9:16: 4000 by 900 still becomes 1280 by 720.
it.each([
  ['an upright photo', 600, 800, [720, 960]],
  ['a wide one', 1920, 1080, [1280, 720]],
  ['a panorama', 4000, 900, [1280, 720]],
  ['a strip', 300, 2000, [720, 1280]],
])('%s gives a clip of its shape, as far as clips go', (_, width, height, expected) => {
  const size = clipSize({ width, height });
  expect([size.width, size.height]).toEqual(expected);
});

it('a place comes behind the person, who stays', async () => {
  const [here, away] = [await film(tall, { kind: 'living' }), await film(tall, { kind: 'away', to: 'starfall' })];
  const [wall = 0, sky = 0] = [here, away].map((each) => colourAt(each, 0, 0.9, 0.08)[0]);
  expect(wall - sky, 'the bright wall is now a night sky').toBeGreaterThan(80);
  const [red = 0, , blue = 0] = colourAt(away, 0, 0.15, 0.65);
  expect(red - blue, 'the suit is still orange').toBeGreaterThan(30);
});

// The same sheet takes both routes: cut into halves, or searched for two faces as a whole.
it.each([
  ['two photos', true],
  ['one photo', false],
])('two people of %s come together', async (_, isPair) => {
  const hug = await film(pair, { kind: 'hug' }, isPair);
  // The approach runs from 0.15 to 1.9 seconds, so second 0 shows them apart and second 3
  // together.
  const [apart, near] = [0, 3].map((second) => colourAt(hug, second, 0.5, 0.44));
  expect(apart?.[0], 'the bright evening between them').toBeGreaterThan((near?.[0] ?? 0) + 30);
  expect(hug.size.width).toBe(720);
});

it.each<[string, Way, RegExp]>([
  ['a cup goes nowhere', { kind: 'away', to: 'night-drive' }, /a face in it/],
  ['nobody hugs alone', { kind: 'hug' }, /two people/],
])('%s', async (_, way, reason) => {
  const picture = await readFile(way.kind === 'hug' ? astronaut : coffee);
  await expect(film(picture, way)).rejects.toThrow(reason);
});

it('a cup stays where it is while snow falls', async () => {
  const [plain, snow] = [{ kind: 'living' }, { kind: 'away', to: 'first-snow' }] as const;
  const cup = await readFile(coffee);
  // Unlike night-drive, this place accepts a photo without a face.
  const colours = [await film(cup, plain), await film(cup, snow)].map((each) => colourAt(each, 0, 0.5, 0.5));
  const [there = [], here = []] = colours;
  for (const [part, value] of there.entries()) expect(Math.abs(value - (here[part] ?? 0))).toBeLessThan(25);
});
