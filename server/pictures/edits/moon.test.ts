import { expect, test } from 'vitest';
import { lightness } from '../base/planes.ts';
import { inView, photographed, type Viewed } from '../places/views.ts';
import { besideMoon } from './moon.ts';

test.each([
  ['on the right', 400, 400, 0.45, 1],
  ['on the left', 400, 400, 0, 0.55],
  ['in the middle', 400, 400, 0.18, 0.82],
  ['in the middle of a high picture', 300, 400, 0.28, 0.72],
])('the moon is seen beside somebody %s', async (_, width, height, from, to) => {
  const mask = new Float32Array(width * height).map((_, at) =>
    Number(at % width >= from * width && at % width < to * width),
  );
  const people = { photo: { width, height, data: new Uint8ClampedArray(width * height * 3) }, mask, faces: [] };
  const scene = besideMoon(inView('lake-night-1'), people, 0);
  const { data } = await photographed(scene as Viewed, people.photo, scene.isMirrored === true, people);
  const sky = mask.subarray(0, (mask.length * 0.4) | 0);
  const brightest = sky.reduce((best, _, at) => (lightness(data, at * 3) > lightness(data, best * 3) ? at : best), 0);
  expect(lightness(data, brightest * 3)).toBeGreaterThan(230);
  expect(mask[brightest]).toBe(0);
});
