import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { damageOf } from '../mending/damage.ts';
import { isColourless } from '../mending/fading.ts';
import { findRecipe } from '../recipes.ts';
import { UserPhoto } from '../user-photo.ts';

const data = mkdtempSync(join(tmpdir(), 'restore-'));
beforeAll(() => {
  process.env.BACKEND_DATA = data;
});
afterAll(() => rmSync(data, { recursive: true }));

it('takes flakes and yellowing from an old photo, and gives it colours', async () => {
  const side = 256;
  const onCoat = [
    [52, 140],
    [64, 110],
    [70, 160],
  ] as const;
  const beside = Array.from({ length: 40 }, (_, at) => [12 + ((at * 97) % 232), 12 + ((at * 61) % 232)] as const);
  const spots = [...onCoat, ...beside]
    .map(([x, y]) => `<rect x="${x}" y="${y}" width="6" height="5" fill="#f2e8d2"/>`)
    .join('');
  const faded = sharp('tools/assets/photos/camera.webp').resize(side, side).linear(0.5, 50).tint('#c8b088');
  // Flakes don't fade, so they come after.
  const old = await sharp(await faded.png().toBuffer())
    .composite([{ input: Buffer.from(`<svg width="${side}" height="${side}">${spots}</svg>`) }])
    .png()
    .toBuffer();
  const file = join(data, 'old.png');
  await sharp(old).toFile(file);
  const photo = await UserPhoto.open(file);
  const restore = await findRecipe('755');
  const made = await restore({ template: 755, prompt: '', strength: 0.5, photo, others: [], variant: 0, seed: 1 });
  expect(isColourless(await photo.at())).toBe(true);
  expect(isColourless(made)).toBe(false);
  // On the dark coat nothing light is left.
  const scale = made.width / side;
  for (const [x, y] of onCoat) {
    const at = (Math.round((y + 2) * scale) * made.width + Math.round((x + 3) * scale)) * 3;
    expect(made.data[at + 1]).toBeLessThan(110);
  }
});

it.each([
  ['flakes beside scratches go', 12, 0],
  ['snow stays', 0, 1],
])('in a photo in full colour %s', async (_, scratches, left) => {
  const side = 600;
  const spots = Array.from({ length: 60 }, (_, at) => [12 + ((at * 97) % 570), 12 + ((at * 261) % 570)] as const);
  const dirt = [
    ...spots.map(([x, y]) => `<circle cx="${x}" cy="${y}" r="3" fill="#fff"/>`),
    ...spots.slice(0, scratches).map(([x, y]) => `<path d="M${x} ${y}l25 170" stroke="#fff" stroke-width="1.5"/>`),
  ];
  const file = join(data, `full-${scratches}.png`);
  const svg = Buffer.from(`<svg width="${side}" height="${side}">${dirt.join('')}</svg>`);
  const clean = sharp('tools/assets/photos/astronaut.webp').flatten({ background: '#8a8a80' }).resize(side, side);
  await sharp(await clean.png().toBuffer())
    .composite([{ input: svg }])
    .toFile(file);
  const photo = await UserPhoto.open(file);
  const restore = await findRecipe('755');
  const made = await restore({ template: 755, prompt: '', strength: 0.5, photo, others: [], variant: 0, seed: 1 });
  // The photo's ground is above and beside the head.
  const onGround = spots.filter(([x, y]) => y < 150 && (x < 150 || x > 380));
  const isLight = ([x, y]: readonly [number, number]) =>
    (made.data[(Math.round((y * made.height) / side) * made.width + Math.round((x * made.width) / side)) * 3] ?? 0) >
    200;
  expect(onGround.filter(isLight).length / onGround.length).toBe(left);
});

it.each(['camera', 'astronaut'])(
  'finds no damage in a faded photo that has none: %s',

  async (name) => {
    const file = join(data, `${name}.png`);
    await sharp(`tools/assets/photos/${name}.webp`).greyscale().linear(0.6, 50).toFile(file);
    const photo = await UserPhoto.open(file);
    expect(await damageOf(await photo.at(), await photo.faces(), await photo.people())).toBeUndefined();
  },
);

it('takes a few long scratches, and leaves stripes', async () => {
  const side = 600;
  const file = join(data, 'few.png');
  const stripes = Array.from({ length: 12 }, (_, at) => `<rect x="${60 + at * 14}" y="330" width="5" height="200"/>`);
  const scratches = '<path d="M250 0l60 600M0 180l600 40" stroke="#f4ead6" stroke-width="2.5"/>';
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${side}" height="${side}" fill="#c8c0b0">${stripes.join('')}${scratches}</svg>`;
  const faded = sharp('tools/assets/photos/camera.webp').resize(side, side).linear(0.6, 40);
  await sharp(await faded.png().toBuffer())
    .composite([{ input: Buffer.from(svg) }])
    .toFile(file);
  const photo = await UserPhoto.open(file);
  const damage = await damageOf(await photo.at(), await photo.faces(), await photo.people());
  const isOpen = (x: number, y: number) => (damage?.holes[y * side + x] ?? 0) > 0.5;
  expect([isOpen(260, 100), isOpen(290, 400), isOpen(450, 210)]).toEqual([true, true, true]);
  expect(Array.from({ length: 150 }, (_, x) => isOpen(60 + x, 440)).includes(true)).toBe(false);
});
