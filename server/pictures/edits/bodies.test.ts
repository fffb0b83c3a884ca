import { expect, it } from 'vitest';
import type { UserPhoto } from '../user-photo.ts';
import { cutOffBelow } from './bodies.ts';

const side = 200;
const photo = { width: side, height: side, data: new Uint8ClampedArray(side * side * 3) };

/** A rectangle in shares of the photo. */
const area = (left: number, top: number, right: number, bottom: number) =>
  Float32Array.from({ length: side * side }, (_, at) => {
    const [x, y] = [(at % side) / side, Math.floor(at / side) / side];
    return Number(x >= left && x < right && y >= top && y < bottom);
  });

const somebody = area(0.35, 0.2, 0.75, 1);
const half = area(0, 0.3, 0.2, 1);
const user = {
  at: async () => photo,
  people: async () => somebody,
  faces: async () => [],
  find: async () => somebody.map((value, at) => Math.max(value, half[at] as number)),
} as unknown as UserPhoto;

const within = (hole: Float32Array, mask: Float32Array) =>
  mask.reduce((sum, value, at) => sum + value * (hole[at] as number), 0) / mask.reduce((sum, value) => sum + value, 0);

it('takes out all of half a neighbour whom a stroke nearly covers, and nothing of who stays', async () => {
  const found = await cutOffBelow(user, area(0, 0.35, 0.18, 1));
  expect(within(found?.hole as Float32Array, half)).toBeGreaterThan(0.95);
  expect(within(found?.hole as Float32Array, somebody)).toBe(0);
});

it.each([
  ['a part of a neighbour', area(0, 0.8, 0.2, 1)],
  ['mostly somebody who stays', area(0, 0.3, 0.6, 1)],
])('leaves a stroke over %s to others', async (_, stroke) => {
  expect(await cutOffBelow(user, stroke)).toBeUndefined();
});
