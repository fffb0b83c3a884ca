/*
 * Draws people as light blocks with a matching mask and one face, so that the rules for taking
 * somebody out of their photo can be tried at exact rows. Greys from a formula try the search for
 * a sky.
 */
import { expect, it } from 'vitest';
import type { Face } from '../base/faces.ts';
import { UserPhoto } from '../user-photo.ts';
import { belongsThere, fromTheHips } from './at-home.ts';
import type { People } from './frame.ts';
import { skyOf } from './sky.ts';

const [width, height] = [300, 400];
const plain = { width, height, data: new Uint8ClampedArray(width * height * 3).fill(120) };

/** Somebody drawn: a face of that height, and a body below it down to a row. */
function somebody(tall: number, end: number): People {
  const face: Face = {
    score: 1,
    points: [],
    roll: 0,
    left: 150 - tall * 0.4,
    right: 150 + tall * 0.4,
    top: 60,
    bottom: 60 + tall,
  };
  const isBody = (x: number, y: number) => y > 50 && y < end && Math.abs(x - 150) < tall;
  const mask = new Float32Array(width * height).map((_, at) => Number(isBody(at % width, Math.floor(at / width))));
  const data = plain.data.map((light, at) => ((mask[Math.floor(at / 3)] as number) ? 235 : light));
  return { photo: { ...plain, data }, mask, faces: [face] };
}

// Hips count as 5.5 face heights below the face's top. With a face of 100, an end at row 300 is
// above them, so in the air; with one of 30 they are at row 225, and an end at 240 is left to
// later checks.
it.each([
  ['is cut off by the photo, as in a portrait', somebody(100, height), false],
  ['ends behind a table', somebody(100, 300), true],
  ['stands on the ground', somebody(30, 360), false],
  ['sits on something', somebody(30, 240), true],
])('tells whether somebody belongs where they are: who %s', async (_, people, expected) => {
  expect(await belongsThere(await UserPhoto.of(people), people)).toBe(expected);
});

it('never takes somebody away whose head the photo cuts off', async () => {
  const { photo, mask } = somebody(60, 380);
  const headless = new Float32Array(mask.length);
  // Moves the mask up by 60 rows, to the top edge. At 320 rows it is still taller than the 120
  // that are asked for, so its height isn't what refuses it.
  headless.set(mask.subarray(60 * width));
  expect(await fromTheHips({ photo, mask, faces: [] }, photo)).toBeDefined();
  expect(await fromTheHips({ photo, mask: headless, faces: [] }, photo)).toBeUndefined();
});

/** A photo drawn in greys. */
const grey = (light: (x: number, y: number) => number) => ({
  ...plain,
  data: plain.data.map((_, at) => light(Math.floor(at / 3) % width, Math.floor(at / 3 / width))),
});

it('takes a sky as a whole or not at all, and no beach with it', async () => {
  const beach = await skyOf(grey((_, y) => (y < 200 ? 215 : 180)));
  expect([100, 300].map((y) => Math.round(beach?.[y * width + 150] ?? 0))).toEqual([1, 0]);
  // As light as the sky above, but broken up by dark gaps.
  const torn = grey((x, y) => (y < 200 && Math.sin(x / 9) + Math.sin(y / 9) > -0.4 ? 215 : 60));
  expect(await skyOf(torn)).toBeUndefined();
});
