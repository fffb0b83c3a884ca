/*
 * Paints a flat photo with a shaded patch and one iris pixel on row 40, runs it through
 * withWarmShade, and reads single pixels of that row back. Only the surrounding colour differs
 * between cases.
 */
import { expect, it } from 'vitest';
import type { Face, Point } from '../base/faces.ts';
import { withWarmShade } from './warm-shade.ts';

const [width, height] = [100, 100];
const skin = [205, 150, 120];
/** The shade beside an eye, as a blue filter leaves it, and an iris. */
const [shade, iris] = [
  [34, 22, 62],
  [62, 84, 128],
];

const pixels = (around: readonly number[]) => {
  const data = new Uint8ClampedArray(width * height * 3);
  for (let at = 0; at < width * height; at++) data.set(around, at * 3);
  // Of these six pixels only x = 15 falls on the every-fifth-pixel sampling, so the average stays
  // that of the surroundings.
  for (let x = 12; x < 18; x++) data.set(shade as number[], (40 * width + x) * 3);
  data.set(iris as number[], (40 * width + 30) * 3);
  return data;
};
const points: Point[] = Array.from({ length: 468 }, () => [50, 50, 0]);
// The first eye's middle is x = 30 and its iris reaches 0.36 * 20 = 7.2 pixels, so x = 15 lies
// outside.
points[33] = [20, 40, 0];
points[133] = [40, 40, 0];
points[362] = [60, 40, 0];
points[263] = [80, 40, 0];
const faces: Face[] = [{ left: 10, right: 90, top: 5, bottom: 95, points } as Face];
const marks = { skin: new Float32Array(width * height).fill(1) };
const drawn = (around: readonly number[]) =>
  withWarmShade(
    { data: pixels(around), width, height },
    { photo: { data: pixels(around), width, height }, mask: marks.skin, faces, marks },
  ).data;
const at = (data: Uint8ClampedArray, x: number) => [...data.subarray((40 * width + x) * 3, (40 * width + x) * 3 + 3)];

it('takes blue out of the shade on faces, but not out of eyes or blue light', () => {
  const [red = 0, , blue = 0] = at(drawn(skin), 15);
  expect(blue).toBeLessThan(0.8 * red);
  expect(at(drawn(skin), 30)).toEqual(iris);
  // Red to blue is about 0.29 here, below 1.05, so the photo comes back unchanged.
  expect(at(drawn([40, 70, 140]), 15)).toEqual(shade);
});
