import { randomUUID } from 'node:crypto';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { picturesFolder } from '../../storage.ts';
import type { Face } from '../base/faces.ts';
import { UserPhoto } from '../user-photo.ts';
import { dressed } from './dressed.ts';
import { headIn } from './head.ts';
import { PortraitSet } from './portrait-set.ts';
import { type PortraitTemplate, portraitSets, portraitTemplates } from './sets.ts';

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
  expect(await sharp(join(await picturesFolder(), second)).metadata()).toMatchObject({ width: 720, height: 1080 });
});

it('says why nobody can be portrayed', async () => {
  await expect(setOf(randomUUID(), ['coffee'], [241]).run()).rejects.toThrow('There is no face in the selfies.');
});

it.each([
  ['left', 200, 0],
  ['right', 80, 682],
])('lets a face that a selfie cuts at the %s look in from there', async (_, left, edge) => {
  const selfie = join(data, `${left}.png`);
  await sharp('tools/assets/photos/astronaut.webp').extract({ left, top: 30, width: 150, height: 180 }).toFile(selfie);
  const [{ wear, pose }] = portraitTemplates as [PortraitTemplate];
  const { mask } = await dressed(await headIn(await UserPhoto.open(selfie)), wear, pose, { width: 683, height: 1024 });
  expect(mask[Math.round(pose.chin * 1024 - 100) * 683 + edge]).toBeGreaterThan(0.5);
});

it('ends the picture where a selfie has cut off the hair, with the face in the middle', async () => {
  const selfie = join(data, 'close.png');
  await sharp('tools/assets/photos/astronaut.webp')
    .extract({ left: 140, top: 50, width: 170, height: 150 })
    .toFile(selfie);
  const [{ wear, pose }] = portraitTemplates as [PortraitTemplate];
  const { mask, faces } = await dressed(await headIn(await UserPhoto.open(selfie)), wear, pose, {
    width: 683,
    height: 1024,
  });
  expect(mask[341]).toBeGreaterThan(0.5);
  const [{ left, right }] = faces as [Face];
  expect(Math.abs((left + right) / 2 - 341)).toBeLessThan(40);
});

it.each(portraitSets)('dresses and places nobody twice alike in $name', ({ templates }) => {
  for (const sex of new Set(templates.map((template) => template.sex))) {
    const row = templates.filter((template) => template.sex === sex);
    expect(new Set(row.map(({ look }) => look)).size).toBe(10);
    expect(new Set(row.map(({ wear }) => `${wear.outfit} ${wear.colors}`)).size).toBe(10);
  }
});
