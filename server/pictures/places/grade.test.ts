/*
 * Tries both ways of fitting people and a place together on tiny made-up pictures whose right half
 * is a person. Grading has to pull dark pixels towards the background's colour and spare skin,
 * while the colour of a face decides whether white snow turns golden.
 */
import { expect, it } from 'vitest';
import { Picture } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { graded, inLightOf } from './grade.ts';
import type { Light } from './light.ts';

const size = { width: 40, height: 40 };
const isPerson = (x: number) => x >= 20;
const mask = Float32Array.from({ length: 1600 }, (_, at) => Number(isPerson(at % 40)));

/** Somebody in one colour before blue water. */
const before = (own: readonly [number, number, number]) =>
  graded(
    Picture.paint(size, (x) => (isPerson(x) ? own : [0.02, 0.1, 0.4])),
    mask,
  ).data.subarray(30 * 4, 30 * 4 + 3);

it('gives dark hair the colour of the place, and leaves skin its own', () => {
  const [red, , blue] = before([0.01, 0.01, 0.01]) as unknown as [number, number, number];
  // Blue is multiplied by about 2.5 ** 0.57 = 1.7, red by about 0.4 ** 0.57 = 0.6.
  expect(blue).toBeGreaterThan(1.5 * red);
  for (const [part, value] of before([0.5, 0.33, 0.25]).entries())
    expect(Math.abs(value - ([0.5, 0.33, 0.25][part] as number))).toBeLessThan(0.02);
});

/**
 * Warmth is read from the box alone, so points may be empty, but the box has to lie where the mask
 * is 1.
 */
const face: Face = { score: 1, points: [], roll: 0, left: 20, right: 40, top: 5, bottom: 35 };
const day: Light = { key: [1, 1, 1], from: [0.5, -0.4, 0.7], around: [0.4, 0.4, 0.4] };
const lamplit = [214, 150, 92];
const plain = [206, 160, 136];

// A level of 0.7 lies below 0.75, where warmth begins to count, so even lamplit skin leaves night
// snow as it was.
it.each([
  ['golden for people in the light of a lamp', lamplit, day, true],
  ['white for people in plain light', plain, day, false],
  ['blue by night', lamplit, { ...day, level: 0.7 }, false],
])('makes snow %s', (_, skin, light, isGolden) => {
  const photo = { ...size, data: Uint8ClampedArray.from({ length: 4800 }, (_, at) => skin[at % 3] as number) };
  // The picture is tinted in place, so each case paints its own.
  const snow = Picture.paint(size, () => [0.7, 0.7, 0.7]);
  const [red, , blue] = inLightOf(snow, { photo, mask, faces: [face] }, light).data as unknown as [
    number,
    number,
    number,
  ];
  expect(red > 1.1 * blue).toBe(isGolden);
});
