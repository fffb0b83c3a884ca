import { randomUUID } from 'node:crypto';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { picturesFolder } from '../../storage.ts';
import type { Face } from '../base/faces.ts';
import { UserPhoto } from '../user-photo.ts';
import { headAndShoulders } from './headshot.ts';
import { portraitBy } from './portrait.ts';
import { PortraitSet } from './portrait-set.ts';
import { portraitSets } from './sets.ts';

const data = mkdtempSync(join(tmpdir(), 'portraits-'));
beforeAll(() => {
  process.env.BACKEND_DATA = data;
});
afterAll(() => rmSync(data, { recursive: true }));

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
  expect(await sharp(join(await picturesFolder(), second)).metadata()).toMatchObject({ width: 1024, height: 1024 });
});

const brief = { template: 241, others: [], variant: 0, seed: 1, prompt: '', strength: 0.5 };
const portrait = () => sharp('tools/assets/photos/astronaut.webp').flatten();

it.each([
  ['nobody', sharp('tools/assets/photos/coffee.webp'), 'Choose a close photo that shows the face from the front.'],
  ['a small face', portrait().resize(250), 'Choose a selfie where the face is sharp and large.'],
  ['a blurred face', portrait().blur(4), 'Choose a selfie where the face is sharp and large.'],
])('says why %s is not portrayed', async (_, selfie, reason) => {
  const photo = UserPhoto.from(await selfie.png().toBuffer());
  await expect(portraitBy(async () => async () => photo.at())({ ...brief, photo })).rejects.toThrow(reason);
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
