/*
 * Checks withClearLenses on a painted picture: a skin-coloured ellipse before a plain wall, with a
 * lens ring that sticks out beyond its edge. The helper builds pixels, outline and face points
 * anew for each call, so the profile test can move points and paint over pixels in place. Results
 * are read from the returned mask at single pixels, by row times size plus column.
 */
import { expect, test } from 'vitest';
import type { Point } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import { withClearLenses } from './clear-lenses.ts';

const size = 400;
const wall = [120, 170, 180];

/** Somebody who looks to the left before a wall, with a round lens beyond the cheek. */
function wearer(hasBridge: boolean) {
  const data = new Uint8ClampedArray(size * size * 3);
  const mask = new Float32Array(size * size);
  for (let at = 0; at < mask.length; at++) {
    const [x, y] = [at % size, Math.floor(at / size)];
    const isFace = Math.hypot((x - 220) / 80, (y - 200) / 100) < 1;
    const toLens = Math.hypot(x - 130, y - 180);
    const isDark =
      (toLens > 24 && toLens < 29) ||
      Math.hypot(x - 225, y - 180) < 9 ||
      (hasBridge && x > 155 && x < 215 && Math.abs(y - 180) < 3);
    // Through the lens the wall is about a sixth of the way nearer to white, 120 to 140 and 170 to
    // 185, which offWall takes for a veil of light and not for a frame.
    data.set(isDark ? [25, 20, 20] : isFace ? [210, 160, 130] : toLens < 25 ? [140, 185, 194] : wall, at * 3);
    // The outline covers the whole lens at first, so a low value later comes from withClearLenses.
    mask[at] = Number(isFace || toLens < 29);
  }
  const points = Array.from({ length: 468 }, (): Point => [220, 200, 0]);
  for (const [index, at] of rings.oval.entries()) {
    const turn = (2 * Math.PI * index) / rings.oval.length;
    points[at] = [220 + 80 * Math.sin(turn), 200 - 100 * Math.cos(turn), 0];
  }
  const known = { 33: [150, 180], 133: [175, 180], 168: [185, 180], 362: [205, 180], 263: [245, 180] };
  const middle = { 9: [185, 160], 195: [185, 205], 205: [180, 250] };
  for (const [at, [x = 0, y = 0]] of Object.entries({ ...known, ...middle })) points[Number(at)] = [x, y, 0];
  const face = { left: 140, right: 300, top: 100, bottom: 300, points, score: 1, roll: 0 };
  return { photo: { data, width: size, height: size }, mask, faces: [face] };
}

test('shows the new place through a lens beside a cheek, and keeps its frame', () => {
  const { mask } = withClearLenses(wearer(true));
  const at = (x: number, y: number) => mask[y * size + x] as number;
  // Glass keeps 0.14 of its cover, so this can't be 0.
  expect(at(120, 180)).toBeLessThan(0.3);
  expect(at(104, 180)).toBeGreaterThan(0.8);
  expect(at(200, 250)).toBe(1);
});

test('leaves whoever wears none as they are', () => {
  const bare = wearer(false);
  // The very same object has to come back, not an equal copy. The ring is painted here too; just
  // the dark bar is left out.
  expect(withClearLenses(bare)).toBe(bare);
});

test('shows it beyond the nose of a profile, but keeps the nose', () => {
  const people = wearer(true);
  const { data } = people.photo;
  const [face] = people.faces;
  const ridge = { 10: [160, 110], 8: [150, 160], 168: [152, 170], 6: [150, 180], 197: [146, 188], 195: [142, 196] };
  const below = { 5: [138, 204], 4: [132, 212], 1: [134, 216], 2: [146, 220], 164: [146, 228], 0: [144, 236] };
  const known = {
    ...ridge,
    ...below,
    17: [146, 250],
    152: [160, 290],
    33: [155, 180],
    263: [190, 180],
    425: [200, 240],
  };
  for (const [at, [x = 0, y = 0]] of Object.entries(known)) if (face) face.points[Number(at)] = [x, y, 0];
  // A nose lies before the cheek.
  for (let at = 0; at < people.mask.length; at++) {
    const [x, y] = [at % size, Math.floor(at / size)];
    // In row 205 the nose begins at 150 - 25 * 0.55, about column 136, so column 145 below is on
    // it.
    if (y < 185 || y > 216 || x < 150 - (y - 180) * 0.55 || x > 160) continue;
    data.set([210, 160, 130], at * 3);
    people.mask[at] = 1;
  }
  const { mask } = withClearLenses(people);
  expect(mask[175 * size + 125]).toBeLessThan(0.3);
  expect(mask[205 * size + 145]).toBe(1);
});
