/*
 * Checks picture recipes and the helpers below them by running them on sample photos or on small
 * pictures drawn in code, then measuring pixels instead of comparing with stored results. Whole
 * recipes run through one helper that fills in the wishes and fixes the seed; closed lips, lip
 * finding, cloth colour and dressing are called directly. Measurements go through masks, mesh
 * points or places given as shares of the photo, and pass with some tolerance. The tests share a
 * temporary folder for the files two of them write, and otherwise don't depend on each other's
 * order.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, describe, expect, it } from 'vitest';
import type { Face, Point } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import { crop, type Mask, type Photo, savePhoto } from '../base/photo.ts';
import { grow } from '../base/planes.ts';
import { apart, type Seen, seen } from '../base/seen.ts';
import type { Wishes } from '../order.ts';
import { findRecipe } from '../recipes.ts';
import { type Reason, Refusal } from '../refusal.ts';
import { UserPhoto } from '../user-photo.ts';
import { ofHex } from './colours.ts';
import { dressed } from './dress-up.ts';
import { withClosedLips } from './faces/closed-lips.ts';
import { insideRings } from './faces/inside-rings.ts';
import { trueLips } from './faces/true-lips.ts';
import { type Spot, upright } from './faces/upright.ts';
import { clothFrom } from './own-cloth.ts';

/**
 * Holds the drawn print and the silver-haired photo, which are written to disk because those tests
 * open them by path. The names in it have to differ, as the folder is shared until the last test
 * is over.
 */
const data = mkdtempSync(join(tmpdir(), 'tools-'));
afterAll(() => rmSync(data, { recursive: true }));

/**
 * The path is relative, so the tests have to be started from the folder that holds `tools/assets`.
 */
const photoOf = (name: string) => UserPhoto.open(`tools/assets/photos/${name}.webp`);

async function make(photo: UserPhoto, row: string, more: Partial<Wishes> = {}, variant = 0): Promise<Photo> {
  const recipe = await findRecipe(row);
  // A row is either a number or a path. '31302' gives template 31302, while '/image/expressions'
  // is NaN as a number and so gives 0. `more` comes last and can replace any of the defaults.
  const wishes = { template: Number(row) || 0, prompt: '', strength: 0.5, ...more };
  return recipe({ ...wishes, photo, others: [], variant, seed: 1 });
}

/** The outermost pixels, but for those where somebody goes on beyond the photo. */
const edgeOf = ({ data, width, height }: Photo, people: Mask) =>
  data.filter((_, at) => {
    // `at` counts bytes, three to a pixel: with a width of 100, byte 604 belongs to pixel 201,
    // which is x 1 and y 2.
    const [x, y] = [Math.floor(at / 3) % width, Math.floor(at / 3 / width)];
    const isEdge = x === 0 || y === 0 || x === width - 1 || y === height - 1;
    return isEdge && (people[Math.floor(at / 3)] as number) < 0.1;
  });

/** The share of pixels in which two pictures differ visibly. */
const difference = (a: Photo, b: Photo) =>
  a.data.filter((value, at) => Math.abs(value - (b.data[at] ?? 0)) > 12).length / a.data.length;

/**
 * These have to keep the size and the edges of a photo; `forPhotos` below are only tested for
 * refusing and for differing from each other.
 */
const forParts: [row: string, Partial<Wishes>][] = [
  ['31302', { makeupStrength: 'high' }],
  ['/image/expressions', { expression: 'Surprise' }],
  ['/image/body-contour', { mode: 'Shoulders', modeStrength: 'Strong' }],
];
const forPhotos: [row: string, Partial<Wishes>][] = [
  ['31001', {}],
  ['31007', {}],
  ['31201', {}],
];
/** What would embarrass somebody who laughs, with short hair, in a suit up to the neck. */
const refused: [row: string, Partial<Wishes>, reason: Reason][] = [
  ['31008', {}, 'Choose a photo that shows more hair.'],
  ['/image/expressions', { expression: 'Smile' }, 'There is a smile in this photo already.'],
];

describe('the tools', () => {
  it.each(forParts)('%s changes a part of a photo, but not its size and edges', async (row, more) => {
    const photo = await photoOf('astronaut');
    const [before, after] = [await photo.at(), await make(photo, row, more)];
    expect([after.width, after.height]).toEqual([before.width, before.height]);
    // More than one in a thousand colour values has to move by over 12, so handing back the photo
    // unchanged doesn't pass.
    expect(difference(before, after)).toBeGreaterThan(0.001);
    // Shoulders may reach the edge of the photo and change there, so the mask is widened by a
    // twelfth of the width first. The same mask filters both edges, which keeps the two lists
    // comparable value by value.
    const near = grow((await photo.people()) as Mask, before.width, before.height, before.width / 12);
    expect(edgeOf(after, near)).toEqual(edgeOf(before, near));
  });

  it.each([...forParts, ...forPhotos])('%s refuses a photo without people', async (row, more) => {
    // The photo is opened before the expectation starts, so a missing file fails the test instead
    // of passing as a rejection. The class is checked too: another kind of error isn't enough.
    await expect(make(await photoOf('coffee'), row, more)).rejects.toThrow(Refusal);
  });

  it.each(refused)("%s refuses what it can't do, and says why", async (row, more, reason) => {
    await expect(make(await photoOf('astronaut'), row, more)).rejects.toThrow(reason);
  });

  it('show no teeth between lips that are closed', async () => {
    const photo = await photoOf('astronaut');
    const before = await photo.at();
    const after = withClosedLips(before, (await photo.faces())[0] as Face).photo;
    const mouth = await insideRings(before, await photo.faces(), rings.mouth);
    // Skin and lips have much less blue than red.
    const isTooth = ({ data }: Photo, at: number) =>
      (data[at + 2] as number) > Math.max(130, 0.85 * (data[at] as number));
    // The mouth is found once, in the photo before, so both counts look at the same pixels. With a
    // red of 200 a tooth needs a blue above 170, with a red of 100 one above 130.
    const teeth = (of: Photo) => mouth.filter((value, at) => value > 0.5 && isTooth(of, at * 3)).length;
    // Without enough teeth to begin with, the next line would prove nothing. From 40 tooth pixels,
    // fewer than 6 may be left.
    expect(teeth(before)).toBeGreaterThan(30);
    expect(teeth(after)).toBeLessThan(teeth(before) * 0.15);
  });

  it('find the lower lip of a laugh that the mesh has on the teeth', async () => {
    const photo = await photoOf('astronaut');
    const face = (await photo.faces())[0] as Face;
    const whole = await photo.at();
    const lower = [84, 17, 314, 87, 14, 317];
    const heightIn = ({ points }: Face) => lower.reduce((sum, at) => sum + (points[at]?.[1] ?? 0) / lower.length, 0);
    // A tenth of the mouth's width, so the error grows with the face. Heights count downwards, and
    // subtracting it lifts the lower lip onto the teeth.
    const off = 0.1 * ((face.points[291]?.[0] ?? 0) - (face.points[61]?.[0] ?? 0));
    const points = face.points.map(([x, y, z], at): Point => [x, lower.includes(at) ? y - off : y, z]);
    const found = [face, { ...face, points }].map((one) => heightIn(trueLips(whole, one).face)) as [number, number];
    // For a mouth 100 wide the points are lifted by 10, and the two results may lie less than 4
    // apart: more than half of the error has to be undone.
    expect(Math.abs(found[0] - found[1])).toBeLessThan(off * 0.4);
  });

  it.each([
    ['Calm', 0.8],
    ['Serious', 0.5],
  ])('let somebody who laughs look %s', async (expression, most) => {
    const photo = await photoOf('astronaut');
    const { data, width, height } = await make(photo, '/image/expressions', { expression });
    // The recipe returns bare pixels, which sharp can't read without their size and channels. They
    // become a PNG so that the result is opened like any photo.
    const made = await sharp(data, { raw: { width, height, channels: 3 } })
      .png()
      .toBuffer();
    // Faces are looked for anew in the result, so the expression is measured as it was drawn and
    // not as it was asked for.
    const [before, after] = (await Promise.all([photo, UserPhoto.from(made)].map((one) => one.faces()))).map(
      (faces) => {
        const { points } = upright(faces[0] as Face);
        const at = (point: number) => points[point] as Spot;
        return { open: at(14)[1] - at(13)[1], wide: at(291)[0] - at(61)[0] };
      },
    ) as [{ open: number; wide: number }, { open: number; wide: number }];
    expect(after.open).toBeLessThan(before.open * most);
    expect(after.wide).toBeLessThan(before.wide * 0.93);
  });

  it('leave lips as warm as the light is', async () => {
    // Flattening drops transparency, so that the three factors meet three channels. A grey of 200
    // becomes 200, 150 and 80.
    const photo = UserPhoto.from(
      await sharp('tools/assets/photos/astronaut.webp').flatten().linear([1, 0.75, 0.4], [0, 0, 0]).png().toBuffer(),
    );
    const [before, after] = [await photo.at(), await make(photo, '31301')];
    const lips = await insideRings(before, await photo.faces(), rings.lips);
    const mouth = await insideRings(before, await photo.faces(), rings.mouth);
    const warmth = ({ data }: Photo) => {
      // Any trace of the mouth's opening leaves a pixel out, or teeth would count as lips. Yellow
      // is divided by light so that lips made darker or lighter don't pass for cooler or warmer
      // ones.
      const yellows = [...lips.keys()]
        .filter((at) => (lips[at] as number) > 0.5 && !mouth[at])
        .map((at) => seen(data, at * 3))
        .map(([light, , yellow]) => yellow / light);
      return yellows.reduce((sum, yellow) => sum + yellow, 0) / yellows.length;
    };
    expect(warmth(after)).toBeGreaterThan(0.8 * warmth(before));
  });

  const greyPhoto = async () =>
    UserPhoto.from(await sharp('tools/assets/photos/astronaut.webp').flatten().greyscale().png().toBuffer());

  it('dye no hair in a colour that a black and white photo has not', async () => {
    await expect(make(await greyPhoto(), '31001')).rejects.toThrow('Choose a photo in color.');
  });

  it.each(['31004', '31201', '31302', '755'])('%s gives no colours to a black and white photo', async (row) => {
    const { data: made } = await make(await greyPhoto(), row);
    // The step is a multiple of 3, so `at` stays on red and `at + 2` on blue; one pixel in a
    // hundred is looked at.
    for (let at = 0; at < made.length; at += 300)
      expect(Math.abs((made[at] as number) - (made[at + 2] as number))).toBeLessThan(16);
  });

  it('take the colour of an own garment from its cloth, not from the letters on it', async () => {
    const file = join(data, 'print.png');
    const letters = '<text x="60" y="330" font-size="150" font-weight="bold" fill="#f2efe8">SURF</text>';
    await sharp(
      Buffer.from(`<svg width="600" height="600"><rect width="600" height="600" fill="#2440a0"/>${letters}</svg>`),
    )
      .png()
      .toFile(file);
    const colour = (await clothFrom(await UserPhoto.open(file))) as Seen;
    // An average over cloth and letters would be paler than the blue of the cloth.
    expect(apart(colour, ofHex('#2440a0'), 1)).toBeLessThan(0.05);
  });

  it('leave the seams of a plain garment, but not its print', () => {
    const side = 240;
    const cloth = { at: () => ofHex('#b08040') };
    const darkerBy = (line: readonly [number, number, number]) => {
      const data = new Uint8ClampedArray(side * side * 3).map((_, at) => {
        const x = Math.floor(at / 3) % side;
        return (x % 40 < 4 ? line : [150, 150, 150])[at % 3] as number;
      });
      const made = dressed({ data, width: side, height: side }, 120, new Float32Array(side * side).fill(1), cloth).data;
      const lightAt = (x: number) => made[((side / 2) * side + x) * 3] as number;
      return lightAt(140) - lightAt(122);
    };
    // A grey line is only darker, as a seam is, and has to stay visible. A red one differs in
    // colour, as a print does, and has to nearly vanish.
    expect(darkerBy([100, 100, 100])).toBeGreaterThan(12);
    expect(darkerBy([200, 60, 60])).toBeLessThan(5);
  });

  it('dress nobody in white that glows in the dark', () => {
    const side = 120;
    const photo = { data: new Uint8ClampedArray(side * side * 3).fill(30), width: side, height: side };
    const white = { at: () => ofHex('#ffffff') };
    const { data } = dressed(photo, 40, new Float32Array(side * side).fill(1), white);
    // Cloth at a light of 30 has to stay well below the 255 of the white asked for. Spreading
    // hands 43,200 values to `Math.max`, which works for a picture this small but not for one of
    // any size.
    expect(Math.max(...data)).toBeLessThan(150);
  });

  it('dye a fair fringe, but neither the forehead nor the shadow beside a jaw', async () => {
    const photo = await UserPhoto.open('assets/images/history_sample38.jpg');
    const { data, width, height } = await make(photo, '31003');
    // One index is used for both pictures, so this size has to be the one the recipe works at.
    const before = await photo.at(2048);
    const isDyed = (x: number, y: number) => {
      const at = (Math.round(y * height) * width + Math.round(x * width)) * 3;
      // Dyed means that red has lost over a quarter: from 160 it has to fall below 120.
      return (data[at] as number) < (before.data[at] as number) * 0.75;
    };
    const fringe = [isDyed(0.53, 0.315), isDyed(0.5, 0.327), isDyed(0.5, 0.22)];
    const skin = [isDyed(0.5, 0.375), isDyed(0.583, 0.595), isDyed(0.553, 0.649)];
    expect([fringe, skin]).toEqual([Array(3).fill(true), Array(3).fill(false)]);
  });

  it('dress whoever has got silver hair, but neither the hair, the ring around the neck nor the helmet under an arm', async () => {
    const file = join(data, 'silver.jpg');
    // The result of one recipe becomes the photo of the next, so the silver hair is in the pixels
    // that the second one has to tell from clothes.
    await savePhoto(await make(await photoOf('astronaut'), '31004'), file);
    const photo = await UserPhoto.open(file);
    const [before, after] = [await photo.at(), await make(photo, '31201')];
    const partOf = (whole: Photo, [x, y]: readonly [number, number]) => {
      const { width: w, height: h } = whole;
      const area = {
        left: Math.round(x * w),
        top: Math.round(y * h),
        width: Math.round(w / 12),
        height: Math.round(h / 12),
      };
      return crop(whole, area);
    };
    const changes = async (place: readonly [number, number]) =>
      difference(await partOf(before, place), await partOf(after, place));
    // The suit has to change in over half of its colour values. The three places after it, which
    // are hair, ring and helmet, may change in less than a fiftieth.
    expect(await changes([0.2, 0.6])).toBeGreaterThan(0.5);
    for (const place of [
      [0.45, 0.1],
      [0.36, 0.42],
      [0.75, 0.82],
    ] as const)
      expect(await changes(place)).toBeLessThan(0.02);
  });

  it('make something else of each option, and of each picture where several are shown', async () => {
    const photo = await photoOf('astronaut');
    const contour = { mode: 'Shoulders', modeStrength: 'Strong' };
    const made = [
      await Promise.all([...forPhotos, ['31002', {}] as const].map(([row, more]) => make(photo, row, more))),
      await Promise.all([0, 1, 2, 3, 4].map((variant) => make(photo, '/image/body-contour', contour, variant))),
    ];
    // Pictures are compared within their own group: four recipes make 6 pairs, five variants make
    // 10. Starting at `at + 1` keeps a picture from being compared with itself.
    for (const pictures of made)
      for (const [at, one] of pictures.entries())
        for (const other of pictures.slice(at + 1)) expect(difference(one, other)).toBeGreaterThan(0.005);
  });
});
