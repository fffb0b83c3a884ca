import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, describe, expect, it } from 'vitest';
import type { Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { missingIn } from '../base/letters.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import type { Brief } from '../recipe.ts';
import { findRecipe } from '../recipes.ts';
import { Refusal } from '../refusal.ts';
import { partsIn } from '../tools/bodies/worn.ts';
import { ofHex } from '../tools/colours.ts';
import { dyedCloth } from '../tools/dyed-cloth.ts';
import { UserPhoto } from '../user-photo.ts';
import { withWriting } from './lettering.ts';
import { takenBy } from './taken.ts';
import { paintedWall } from './walls.ts';

const data = mkdtempSync(join(tmpdir(), 'edits-'));
afterAll(() => rmSync(data, { recursive: true }));

const photoOf = (name: string) => UserPhoto.open(`tools/assets/photos/${name}.webp`);
const camera = { left: 330, top: 90, width: 60, height: 50 };
const painted: Brief['mask'] = (size) =>
  drawnMask(`<rect x="${camera.left}" y="${camera.top}" width="${camera.width}" height="${camera.height}"/>`, size);

async function make(photo: UserPhoto, row: string, more: Partial<Brief> = {}): Promise<Photo> {
  const wishes = { template: Number(row) || 0, prompt: '', strength: 0.5, others: [], variant: 0, seed: 1 };
  return (await findRecipe(row))({ ...wishes, photo, ...more });
}

/** How many pixels differ inside and outside a mask. */
function differences(a: Photo, b: Photo, mask: Mask): [inside: number, outside: number] {
  const found: [number, number] = [0, 0];
  for (const [at, cover] of mask.entries()) {
    const differs = [0, 1, 2].some((part) => a.data[at * 3 + part] !== b.data[at * 3 + part]);
    if (differs) found[cover > 0 ? 0 : 1]++;
  }
  return found;
}

describe('edits', () => {
  it.each([
    ['/image/inpaint', 'snow'],
    ['/image/inpaint', 'red'],
    ['403', 'wood'],
    ['401', 'blue flowers', 'Control'],
    ['402', 'blue flowers', 'Balanced'],
  ])('%s with "%s" changes only what was painted over', async (row, prompt, paintMode?: string) => {
    const user = await photoOf('camera');
    const photo = await user.at();
    const [inside, outside] = differences(
      photo,
      await make(user, row, { mask: painted, prompt, paintMode }),
      (await painted?.(photo)) as Mask,
    );
    expect(inside).toBeGreaterThan(500);
    expect(outside).toBe(0);
  });

  it.each(['white', 'white flowers', 'snow'])('"%s" shines no brighter than a dark photo', async (prompt) => {
    const size = { width: 512, height: 512 };
    const photo = { ...size, data: new Uint8ClampedArray(size.width * size.height * 3).fill(30) };
    const user = await UserPhoto.of({ photo, mask: new Float32Array(size.width * size.height), faces: [] });
    const made = await make(user, '/image/inpaint', { mask: painted, prompt });
    const lightest = made.data.reduce((most, value) => Math.max(most, value), 0);
    expect(lightest).toBeGreaterThan(40);
    expect(lightest).toBeLessThan(70);
  });

  it.each([
    ['30004', ''],
    ['/image/inpaint', 'remove it, please'],
  ])('%s takes along what a hasty stroke has left of a thing, and nothing else', async (row, prompt) => {
    const size = { width: 400, height: 300 };
    const disc = (radius: number) => (to: Size) => drawnMask(`<circle cx="200" cy="150" r="${radius}"/>`, to);
    const thing = await disc(34)(size);
    const data = Uint8ClampedArray.from({ length: thing.length * 3 }, (_, at) =>
      (thing[Math.floor(at / 3)] as number) > 0.5 ? 225 : 90 + ((at * 7919) % 23),
    );
    const photo = { ...size, data };
    const user = await UserPhoto.of({ photo, mask: new Float32Array(thing.length), faces: [] });
    const made = await make(user, row, { prompt, mask: disc(32) });
    expect(made.data.some((value) => value > 160)).toBe(false);
    expect(differences(photo, made, await disc(40)(size))[1]).toBe(0);
  });

  it('whoever is taken out leaves a plain wall in its own light', async () => {
    const size = { width: 400, height: 300 };
    const wall = (at: number) => 70 + 100 * Math.exp(-((((at % 400) - 200) / 160) ** 2)) + ((at * 7919) % 5);
    const figure: Brief['mask'] = (to) => drawnMask('<rect x="140" y="90" width="110" height="190" rx="50"/>', to);
    const thing = await figure(size);
    const data = Uint8ClampedArray.from({ length: thing.length * 3 }, (_, at) =>
      (thing[Math.floor(at / 3)] as number) > 0 ? 20 : wall(Math.floor(at / 3)),
    );
    const user = await UserPhoto.of({ photo: { ...size, data }, mask: new Float32Array(thing.length), faces: [] });
    const made = await make(user, '30004', { mask: figure });
    const off = made.data.map((value, at) => Math.abs(value - wall(Math.floor(at / 3))));
    expect(off.reduce((most, value) => Math.max(most, value), 0)).toBeLessThan(30);
  });

  it('below a badge is more of the suit, not of the wall', async () => {
    const badge: Brief['mask'] = (size) => drawnMask('<circle cx="160" cy="365" r="45"/>', size);
    const { data, width } = await make(await photoOf('astronaut'), '30004', { mask: badge });
    const at = (365 * width + 160) * 3;
    expect(data[at]).toBeGreaterThan((data[at + 2] as number) + 80);
  });

  it('a finger that takes somebody out may slip over the face of who stands beside', async () => {
    const one = sharp('tools/assets/photos/astronaut.webp').extract({ left: 60, top: 0, width: 330, height: 512 });
    const input = await one.png().toBuffer();
    const file = join(data, 'two.png');
    await sharp(input)
      .extend({ right: 450, background: '#b9b0a8' })
      .composite([{ input, left: 450, top: 0 }])
      .toFile(file);
    const user = await UserPhoto.open(file);
    const strokes = '<rect x="10" width="310" height="512"/><rect x="70" y="95" width="530" height="60"/>';
    const photo = await user.at();
    const { hole } = await takenBy(user, await drawnMask(strokes, photo), 1024);
    const [own, others] = [165, 595].map((x) => hole[125 * photo.width + x]);
    expect(own).toBeGreaterThan(0.9);
    expect(others).toBeLessThan(0.1);
  });

  it.each([
    ['a real friend', 'tools/assets/photos/astronaut.webp', true],
    ['nobody of a drawing', 'assets/images/img_polaroid_preset.jpg', false],
  ])('an instant photo of somebody real shows %s beside them', async (_, friend, isAcross) => {
    const others = [await UserPhoto.open(friend)];
    const { width, height } = await make(await photoOf('astronaut'), '30009', { prompt: 'a polaroid', others });
    expect(width > height).toBe(isAcross);
  });

  it('whoever stands at a side is cropped away when words name them', async () => {
    const one = sharp('tools/assets/photos/astronaut.webp').extract({ left: 60, top: 0, width: 330, height: 512 });
    const input = await one.png().toBuffer();
    const file = join(data, 'friends.png');
    await sharp(input)
      .extend({ right: 400, background: '#b9b0a8' })
      .composite([{ input, left: 400, top: 0 }])
      .toFile(file);
    const user = await UserPhoto.open(file);
    const photo = await user.at();
    const made = await make(user, '30009', { prompt: 'remove the woman on the right' });
    expect(made.width).toBeGreaterThan(300);
    expect(made.width).toBeLessThan(470);
    const rows = Array.from({ length: made.height }, (_, y) => y * photo.width * 3);
    const kept = rows.map((from) => photo.data.subarray(from, from + made.width * 3));
    expect(kept.every((row, y) => row.every((value, at) => value === made.data[y * made.width * 3 + at]))).toBe(true);
  });

  it('a stroke through the middle of somebody takes out all of them', async () => {
    const file = join(data, 'one.png');
    await sharp('tools/assets/photos/astronaut.webp')
      .extract({ left: 60, top: 0, width: 330, height: 512 })
      .extend({ right: 450, background: '#b9b0a8' })
      .toFile(file);
    const user = await UserPhoto.open(file);
    const photo = await user.at();
    const { hole } = await takenBy(
      user,
      await drawnMask('<rect x="135" y="60" width="60" height="400"/>', photo),
      1024,
    );
    const [arm, wall] = [60, 600].map((x) => hole[400 * photo.width + x]);
    expect(arm).toBeGreaterThan(0.9);
    expect(wall).toBeLessThan(0.1);
  });

  it('a stroke may reach the lower edge of a photo that is larger than what is looked at', async () => {
    const file = join(data, 'large.png');
    await sharp('tools/assets/photos/coffee.webp').resize(2048, 1357, { fit: 'fill' }).toFile(file);
    const user = await UserPhoto.open(file);
    const stroke = '<rect x="1700" y="1100" width="200" height="257"/>';
    const { hole } = await takenBy(user, await drawnMask(stroke, await user.at(4096)), 4096);
    expect(hole[1300 * 2048 + 1800]).toBeGreaterThan(0.9);
  });

  it('a stroke that slips off a badge takes out all of the badge, and nothing beside it', async () => {
    const user = await photoOf('astronaut');
    const photo = await user.at();
    const { hole } = await takenBy(user, await drawnMask('<circle cx="190" cy="385" r="36"/>', photo), 1024);
    const [left, right] = [145, 222].map((x) => hole[385 * photo.width + x]);
    expect(left).toBeGreaterThan(0.9);
    expect(right).toBeLessThan(0.1);
  });

  it.each([
    [
      'glasses',
      '<rect x="185" y="90" width="85" height="26"/>',
      'Only small spots can be taken off people. Paint over something beside them.',
    ],
    [
      'a head alone',
      '<ellipse cx="222" cy="105" rx="75" ry="95"/>',
      'Only small spots can be taken off people. Paint over something beside them.',
    ],
    [
      'a bite out of hair',
      '<circle cx="285" cy="85" r="28"/>',
      'Only small spots can be taken off people. Paint over something beside them.',
    ],
    [
      'what fills the photo',
      '<rect width="512" height="400"/>',
      'This fills too much of the photo. Paint over something smaller.',
    ],
  ])('removal refuses %s and says what would help', async (_, stroke, reason) => {
    const user = await photoOf('astronaut');
    await expect(make(user, '30004', { mask: (size) => drawnMask(stroke, size) })).rejects.toThrow(reason);
  });

  it('flowers for the hair leave the face alone', async () => {
    const user = await photoOf('astronaut');
    const photo = await user.at();
    const head: Brief['mask'] = (size) => drawnMask('<ellipse cx="225" cy="95" rx="85" ry="95"/>', size);
    const made = await make(user, '401', { mask: head, paintMode: 'Free', prompt: 'flowers' });
    const face = await drawnMask('<ellipse cx="222" cy="125" rx="28" ry="32"/>', photo);
    const [inside, outside] = differences(photo, made, face);
    expect(inside).toBe(0);
    expect(outside).toBeGreaterThan(500);
  });

  it('a colour is for lips as well, and for nothing around them', async () => {
    const user = await photoOf('astronaut');
    const photo = await user.at();
    const mouth: Brief['mask'] = (size) => drawnMask('<rect x="195" y="138" width="55" height="24"/>', size);
    const made = await make(user, '/image/inpaint', { mask: mouth, prompt: 'blue' });
    const far = await drawnMask('<rect x="185" y="128" width="75" height="44"/>', photo);
    const [inside, outside] = differences(photo, made, far);
    expect(inside).toBeGreaterThan(100);
    expect(outside).toBe(0);
  });

  it('another background goes behind a thing where nobody is', async () => {
    const user = await photoOf('coffee');
    const made = await make(user, '30006', { prompt: 'a blue wall' });
    const [red, , blue] = made.data;
    expect(blue).toBeGreaterThan((red as number) + 60);
    const middle = (230 * made.width + 290) * 3;
    expect(made.data[middle]).toBeGreaterThan((made.data[middle + 2] as number) + 40);
  });

  it.each([
    ['30004', {}],
    ['30004', { mask: async ({ width, height }) => new Float32Array(width * height).fill(1) }],
    ['30006', { prompt: 'a beach' }],
    ['403', { prompt: 'words that nobody knows' }],
  ] satisfies [string, Partial<Brief>][])('%s refuses what gives it nothing to do', async (row, more) => {
    const size = { width: 300, height: 200 };
    const photo = { ...size, data: new Uint8ClampedArray(size.width * size.height * 3).fill(120) };
    const nothing = await UserPhoto.of({ photo, mask: new Float32Array(size.width * size.height), faces: [] });
    await expect(make(nothing, row, more)).rejects.toThrow(Refusal);
  });

  it('new things are whole: only they and their shadow leave the stroke', async () => {
    const user = await photoOf('camera');
    const photo = await user.at();
    const far = { left: 250, top: 10, width: 230, height: 210 };
    const around = await drawnMask(
      `<rect x="${far.left}" y="${far.top}" width="${far.width}" height="${far.height}"/>`,
      photo,
    );
    for (const [row, prompt] of [
      ['403', 'flowers'],
      ['401', 'a cat'],
    ] as const) {
      const [inside, outside] = differences(photo, await make(user, row, { mask: painted, prompt }), around);
      expect(inside).toBeGreaterThan(500);
      expect(outside).toBe(0);
    }
    // Among real things it would be a toy.
    await expect(make(user, '/image/inpaint', { mask: painted, prompt: 'a cat' })).rejects.toThrow('Not possible yet:');
  });

  it('two styles at three strengths give six pictures, and without a stroke the whole one changes', async () => {
    const user = await photoOf('coffee');
    const photo = await user.at();
    const half: Brief['mask'] = (size) => drawnMask(`<rect width="${size.width / 2}" height="${size.height}"/>`, size);
    const area = (await half(photo)) as Mask;
    const made: Photo[] = [photo];
    for (const row of ['401', '402'])
      for (const paintMode of ['Control', 'Balanced', 'Free'])
        made.push(await make(user, row, { mask: half, paintMode, prompt: 'blue flowers' }));
    const alike = made.flatMap((one, at) => made.slice(at + 1).map((other) => differences(one, other, area)[0]));
    expect(Math.min(...alike)).toBeGreaterThan(photo.width * photo.height * 0.1);

    const whole = await make(user, '403', { prompt: 'red' });
    const [inside, outside] = differences(photo, whole, area);
    expect(Math.min(inside, outside)).toBeGreaterThan(photo.width * photo.height * 0.4);
  });

  it('chat edit follows two wishes, and cuts only when asked to', async () => {
    const user = await photoOf('coffee');
    const { width, height } = await user.at(2048);
    const [whole, square] = [
      await make(user, '30009', { prompt: 'black and white' }),
      await make(user, '60018', { prompt: 'black and white, cut it square' }),
    ];
    expect([whole.width, whole.height]).toEqual([width, height]);
    expect([square.width, square.height]).toEqual([height, height]);
    expect(square.data[0]).toBe(square.data[2]);
  });

  it.each([
    ['make it black and white but keep my clothes in color', false],
    ['make my clothes black and white', true],
  ])('"%s" takes the colour of clothes: %s', async (prompt, isGrey) => {
    const user = await photoOf('astronaut');
    const { data, width } = await make(user, '30009', { prompt });
    const { clothes } = await partsIn(user, width);
    let [onClothes, around] = [0, 0];
    for (const [at, cover] of clothes.entries()) {
      if (Math.abs((data[at * 3] as number) - (data[at * 3 + 2] as number)) <= 20) continue;
      onClothes += Number(cover > 0.95);
      around += Number(cover === 0);
    }
    expect(around > onClothes).toBe(isGrey);
  });

  it('chat edit gives a photo back as large and as sharp as it was', async () => {
    const file = join(data, 'stripes.png');
    const lines = Array.from({ length: 75 }, (_, at) => `<rect y="${at * 4}" width="100%" height="2"/>`).join('');
    const stripes = `<svg xmlns="http://www.w3.org/2000/svg" width="3000" height="300">${lines}</svg>`;
    await sharp(Buffer.from(stripes)).flatten({ background: '#999' }).toFile(file);
    const made = await make(await UserPhoto.open(file), '30009', { prompt: 'warmer' });
    expect([made.width, made.height]).toEqual([3000, 300]);
    const row = (y: number) => made.data[(y * 3000 + 1500) * 3] as number;
    expect(row(151) - row(149)).toBeGreaterThan(120);
  });

  it.each(['a cowboy hat', 'a cap'])('"%s" leaves the eyes free, and is seen as a hat', async (prompt) => {
    const user = await photoOf('astronaut');
    const [photo, [face]] = [await user.at(), await user.faces()];
    const made = await make(user, '30009', { prompt });
    const [[from = 0, y = 0] = [], [to = 0] = []] = [33, 263].map((at) => (face as Face).points[at]);
    const [before, after] = [photo, made].map(({ data, width }) => {
      const row = Array.from({ length: Math.round(to - from) }, (_, x) =>
        lightness(data, (Math.round(y) * width + Math.round(from) + x) * 3),
      );
      const middle = row.reduce((sum, value) => sum + value, 0) / row.length;
      return row.map((value) => value - middle);
    }) as [number[], number[]];
    const product = (a: number[], b: number[]) => a.reduce((sum, value, at) => sum + value * (b[at] as number), 0);
    // A brim's shade may lie on them.
    expect(product(before, after) / Math.sqrt(product(before, before) * product(after, after))).toBeGreaterThan(0.9);
    const again = await UserPhoto.of({ photo: made, mask: await user.people(), faces: [face] } as People);
    await expect(make(again, '30009', { prompt })).rejects.toThrow(new Refusal('Choose a photo without a hat.'));
  });

  it.each([
    'above the clouds',
    'northern lights',
    'blue eyes and a smile',
    'a white silk dress in a meadow',
    'smooth my skin',
    'whiten my teeth',
    'put sunglasses on me',
    'write Happy Birthday on it',
    'make the wall blue',
  ])('chat edit does "%s"', async (prompt) => {
    const user = await photoOf('astronaut');
    const photo = await user.at(2048);
    const made = await make(user, '30009', { prompt });
    expect(differences(photo, made, new Float32Array(photo.width * photo.height))[1]).toBeGreaterThan(50);
  });

  it.each([
    ['', 'Say what should change.'],
    ['add an elephant', 'Not possible yet: “add an elephant”'],
    ['remove the man behind me', 'To take something out, paint over it with “Removal”.'],
    ['remove the cup', 'This fills too much of the photo. Paint over something smaller.'],
    ['give me a beard and make it brighter', 'Not possible yet: “give me a beard”'],
    ['smile', 'Choose a close photo that shows the face from the front.'],
    ['write my name on it', 'Put the words that should be written in quotation marks.'],
  ])('chat edit refuses "%s" and says why', async (prompt, reason) => {
    await expect(make(await photoOf('coffee'), '30009', { prompt })).rejects.toThrow(reason);
  });

  it('chat edit leaves out what it does not know where most of the rest can be done', async () => {
    const prompt = 'black and white, cut it square, blur it, warmer, and give it a beard';
    const made = await make(await photoOf('coffee'), '30009', { prompt });
    expect(made.width).toBe(made.height);
  });

  it.each(['Ännchen', 'สุขสันต์', '誕生日', '생일', '生日快樂'])('writes "%s" in letters', async (text) => {
    const size = { width: 400, height: 300 };
    const photo = { ...size, data: new Uint8ClampedArray(size.width * size.height * 3).fill(40) };
    const made = await withWriting(photo, [], { text });
    const whites = made.data.filter((value) => value > 230).length / made.data.length;
    expect(whites).toBeGreaterThan(0.01);
    expect(missingIn(text)).toBe('');
  });

  it('clothes that were dyed lose their stripes, but not the shadow on them', async () => {
    const size = { width: 200, height: 200 };
    const data = Uint8ClampedArray.from({ length: 120_000 }, (_, at) => {
      const [x, y] = [Math.floor(at / 3) % 200, Math.floor(at / 600)];
      return (x % 40 < 20 ? 60 : 220) * (y < 100 ? 1 : 0.6);
    });
    const made = dyedCloth({ ...size, data }, 60, new Float32Array(40_000).fill(1), ofHex('#d8362c'));
    const redAt = (x: number, y: number) => made.data[(y * 200 + x) * 3] as number;
    expect(Math.abs(redAt(90, 50) - redAt(110, 50))).toBeLessThan(45);
    expect(redAt(90, 50) - redAt(90, 150)).toBeGreaterThan(10);
    expect(redAt(110, 50) - redAt(110, 150)).toBeGreaterThan(10);
  });

  it('a blue wall leaves the people before it as they are', async () => {
    const size = { width: 300, height: 300 };
    const mask = await drawnMask('<circle cx="150" cy="190" r="70"/>', size);
    const data = Uint8ClampedArray.from({ length: mask.length * 3 }, (_, at) =>
      (mask[Math.floor(at / 3)] as number) > 0.5 ? ([190, 140, 110][at % 3] as number) : 225,
    );
    const made = await paintedWall({ photo: { ...size, data }, mask, faces: [] }, 'blue');
    const at = (x: number, y: number) => [...made.data.subarray((y * 300 + x) * 3, (y * 300 + x) * 3 + 3)];
    expect(at(150, 190)).toEqual([190, 140, 110]);
    const [red = 0, , blue = 0] = at(40, 40);
    expect(blue).toBeGreaterThan(red + 80);
  });
});
