import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, expect, it } from 'vitest';
import { isColourless } from '../base/colourless.ts';
import { damageOf } from '../mending/damage.ts';
import { mended } from '../mending/mended.ts';
import { findRecipe } from '../recipes.ts';
import { UserPhoto } from '../user-photo.ts';

const data = mkdtempSync(join(tmpdir(), 'restore-'));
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
    ...spots
      .slice(0, scratches)
      .map(([x, y], at) => `<path d="M${x} ${y}l${at * 12 - 60} ${170 - at * 9}" stroke="#fff" stroke-width="1.5"/>`),
  ];
  const file = join(data, `full-${scratches}.png`);
  const svg = Buffer.from(`<svg width="${side}" height="${side}">${dirt.join('')}</svg>`);
  const clean = sharp('tools/assets/photos/astronaut.webp').flatten({ background: '#8a8a80' }).resize(side, side);
  await sharp(await clean.png().toBuffer())
    .composite([{ input: svg }])
    .toFile(file);
  const photo = await UserPhoto.open(file);
  const { whole } = await mended(await photo.at(), await photo.faces(), await photo.people(), false);
  // The photo's ground is above and beside the head.
  const onGround = spots.filter(([x, y]) => y < 150 && (x < 150 || x > 380));
  const isLight = ([x, y]: readonly [number, number]) => (whole.data[(y * side + x) * 3] as number) > 200;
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

it('takes long scratches and brings back what they cross, but leaves stripes, blinds and letters', async () => {
  const side = 600;
  const clean = await sharp('tools/assets/photos/camera.webp').flatten().resize(side, side).png().toBuffer();
  const withLines = async (lines: string) => {
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${side}" height="${side}">${lines}</svg>`;
    const file = join(data, `lines-${lines.length}.png`);
    await sharp(clean)
      .composite([{ input: Buffer.from(svg) }])
      .toFile(file);
    const photo = await (await UserPhoto.open(file)).at();
    return { photo, damage: await damageOf(photo, []) };
  };
  const drawn = (line: string, width: number) =>
    `<path d="${line}" stroke="#f4ead6" stroke-width="${width}" fill="none"/>`;
  const many = (count: number, line: (at: number) => string) =>
    Array.from({ length: count }, (_, at) => drawn(line(at), 3)).join('');
  for (const stays of [
    many(9, (at) => `M${50 + at * 60} 0l8 600`),
    many(14, (at) => `M0 ${20 + at * 42}h600`),
    many(6, (at) => `M${240 + at * 14} 250l5 350`),
    '<text x="20" y="500" font-size="60" fill="#fff">Happy birthday</text>',
  ])
    expect((await withLines(stays)).damage).toBeUndefined();

  const { photo, damage } = await withLines(drawn('M250 0l60 600', 2.5) + drawn('M0 180l600 40', 4));
  const { data: own } = await sharp(clean).removeAlpha().raw().toBuffer({ resolveWithObject: true });
  const offOf = (made: Uint8ClampedArray) => {
    const changed = [...made.keys()].filter((at) => Math.abs((photo.data[at] as number) - (own[at] as number)) > 30);
    return changed.reduce((sum, at) => sum + Math.abs((made[at] as number) - (own[at] as number)), 0) / changed.length;
  };
  expect(offOf(damage?.unfolded.data ?? photo.data)).toBeLessThan(offOf(photo.data) / 5);
});

it('never puts skin where cloth was', async () => {
  const side = 600;
  const clean = await sharp('tools/assets/photos/astronaut.webp')
    .flatten({ background: '#8a8a80' })
    .resize(side, side)
    .linear(0.6, 50)
    .png()
    .toBuffer();
  const small = Array.from({ length: 60 }, (_, at) => [12 + ((at * 97) % 570), 12 + ((at * 261) % 570), 3] as const);
  // On the black collar, right below the chin.
  const onCollar = [
    [226, 234, 13],
    [262, 238, 15],
    [296, 232, 12],
  ] as const;
  const flakes = [...small, ...onCollar].map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}" fill="#efe5d0"/>`);
  const file = join(data, 'collar.png');
  await sharp(clean)
    .composite([{ input: Buffer.from(`<svg width="${side}" height="${side}">${flakes.join('')}</svg>`) }])
    .toFile(file);
  const photo = await UserPhoto.open(file);
  const { whole } = await mended(await photo.at(), await photo.faces(), await photo.people(), true);
  for (const [x, y, r] of onCollar)
    for (const [dx, dy] of [
      [0, 0],
      [0, r / 2],
      [r / 2, 0],
      [-r / 2, 0],
    ] as const)
      expect(whole.data[(Math.round(y + dy) * side + Math.round(x + dx)) * 3], `${x + dx}, ${y + dy}`).toBeLessThan(
        110,
      );
});
