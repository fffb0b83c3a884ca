import { randomUUID } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import sharp from 'sharp';
import { expect, it } from 'vitest';
import { picturesFolder } from '../../storage.ts';
import type { Face } from '../base/faces.ts';
import type { People } from '../places/frame.ts';
import { UserPhoto } from '../user-photo.ts';
import { headAndShoulders } from './headshot.ts';
import { endAbove, strangeCloth } from './own-body.ts';
import { portraitBy } from './portrait.ts';
import { PortraitSet } from './portrait-set.ts';
import { portraitSets } from './sets.ts';
import { isFree, withShoulder } from './shoulder.ts';

const setOf = (id: string, photos: string[], templates: number[]) => {
  const selfies = photos.map((name) => ({ path: '', file: async () => resolve(`tools/assets/photos/${name}.webp`) }));
  return new PortraitSet(id, { selfies, templates, seed: 1 });
};

it('goes on with a set after a restart, and leaves out selfies without a face', async () => {
  const id = randomUUID();
  const [first, second] = [0, 1].map((place) => `${id}-${place}.jpg`) as [string, string];
  writeFileSync(join(await picturesFolder(), first), 'from before');
  const set = setOf(id, ['coffee', 'astronaut'], [241, 250]);
  await set.recall();
  expect([set.pictures.length, set.state.draw_status, set.state.progress.process]).toEqual([1, 'RENDERING', 0.5]);
  await set.run();
  expect(set.pictures.map(({ path }) => path)).toEqual([`pictures/${first}`, `pictures/${second}`]);
  expect(readFileSync(join(await picturesFolder(), first), 'utf8')).toBe('from before');
  expect(await sharp(join(await picturesFolder(), second)).metadata()).toMatchObject({ width: 960, height: 1200 });
});

const brief = { template: 241, others: [], variant: 0, seed: 1, prompt: '', strength: 0.5 };
const portrait = () => sharp('tools/assets/photos/astronaut.webp').flatten();

it.each([
  ['nobody', sharp('tools/assets/photos/coffee.webp'), 'Choose a photo with a person in it.'],
  ['a small face', portrait().resize(250), 'Choose a photo in which the face is larger.'],
  [
    'a face that hardly any light has reached',
    portrait().linear(0.55, 0),
    'Choose a selfie of the face alone, taken from nearer and with more light.',
  ],
  ['a blurred face', portrait().blur(4), 'Choose a selfie of the face alone, taken from nearer and with more light.'],
])('says why %s is not portrayed', async (_, selfie, reason) => {
  const photo = UserPhoto.from(await selfie.png().toBuffer());
  await expect(portraitBy(async () => async () => photo.at())({ ...brief, photo })).rejects.toThrow(reason);
});

it('takes a sharp face in soft light', async () => {
  const photo = UserPhoto.from(await portrait().linear(0.3, 100).png().toBuffer());
  const { width } = await portraitBy(async () => (drawn) => drawn.photo.at())({ ...brief, template: 211, photo });
  expect(width).toBeGreaterThan(0);
});

const side = 200;
/** A head on shoulders that fill the lower edge; `hair` is how far it reaches to each side, `crown` where it begins. */
function selfieOf(hair: number, crown: number): People {
  const mask = new Float32Array(side * side);
  for (let at = 0; at < mask.length; at++) {
    const [x, y] = [(at % side) - side / 2, Math.floor(at / side)];
    mask[at] = Number(Math.hypot(x / hair, (y - crown - 85) / 85) < 1 || y > 170);
  }
  const points = Array(468).fill([100, 100, 0]);
  points[10] = [100, 50, 0];
  points[152] = [100, 160, 0];
  const face = { left: 60, right: 140, top: 45, bottom: 160, points } as unknown as Face;
  return { photo: { width: side, height: side, data: new Uint8ClampedArray(mask.length * 3) }, mask, faces: [face] };
}

it('lets a shoulder that the selfie cuts off go on, down out of the picture', () => {
  const { photo, mask, faces } = selfieOf(55, 5);
  const wide = side + 80;
  const outline = new Float32Array(wide * side);
  const data = new Uint8ClampedArray(outline.length * 3);
  for (let y = 0; y < side; y++) outline.set(mask.subarray(y * side, (y + 1) * side), y * wide);
  expect([isFree({ photo, mask, faces }, 'right'), isFree(selfieOf(130, 5), 'right')]).toEqual([true, false]);
  const made = withShoulder({ photo: { width: wide, height: side, data }, mask: outline, faces }, side, 70);
  const reach = (y: number) => made.mask.subarray(y * wide, (y + 1) * wide).findLastIndex((cover) => cover > 0.5);
  expect(reach(side - 2)).toBeGreaterThan(side + 20);
  expect(reach(side - 20)).toBeLessThan(reach(side - 2));
  // Nothing of the head is stretched.
  expect(reach(90)).toBe(mask.subarray(90 * side, 91 * side).findLastIndex((cover) => cover > 0.5));
});

it('leaves a shoulder beside the cheek to its owner', () => {
  const { photo, mask, faces } = selfieOf(55, 5);
  const clothes = mask.map((_, at) => Number(Math.floor(at / side) > 170 || (at % side < 35 && at > 100 * side)));
  for (let at = 0; at < mask.length; at++)
    photo.data.set(at % side < 35 && at > 100 * side ? [40, 60, 180] : [190, 170, 40], at * 3);
  const strange = new Set(strangeCloth(photo, clothes, faces[0] as Face));
  expect([strange.has(120 * side + 10), strange.has(190 * side + 100)]).toEqual([true, false]);
});

const face = { left: 100, right: 200, top: 100, bottom: 220, points: Array(468).fill([150, 160, 0]) } as Face;

it.each([
  ['has room for head and shoulders in a large photo', { width: 1000, height: 2000 }, { height: 348, top: 8 }],
  ['ends where a selfie does', { width: 240, height: 250 }, { height: 250, top: 0 }],
])('%s', (_, photo, expected) => {
  const area = headAndShoulders(face, photo, { width: 900, height: 1080 });
  expect(area).toMatchObject(expected);
  expect(area.width / area.height).toBeCloseTo(900 / 1080, 1);
  expect(area.left).toBeLessThan(face.left);
  expect(area.left + area.width).toBeGreaterThan(face.right);
});

it.each(portraitSets)('makes no two portraits alike in $name', ({ templates }) => {
  for (const sex of new Set(templates.map((template) => template.sex))) {
    const row = templates.filter((template) => template.sex === sex);
    expect(new Set(row.map(({ id: _, ...sitting }) => JSON.stringify(sitting))).size).toBe(10);
  }
});

it.each([
  ['fingers beside the neck', 91, 0.91],
  ['a neck alone', 100, 1],
])('ends a portrait above %s', (_, tips, end) => {
  const skin = new Float32Array(100 * 100);
  for (let at = 0; at < skin.length; at++) {
    const [x, y] = [at % 100, Math.floor(at / 100)];
    skin[at] = Number((x > 40 && x < 60) || (x < 15 && y >= tips));
  }
  expect(endAbove(skin, { width: 100, height: 100 }, { bottom: 80 } as Face)).toBe(end);
});
