/*
 * Runs `bodySkin` and then `withMuscles` on an evenly grey photo with one upper arm, so that
 * whatever differs from 160 afterwards is shading.
 */
import { expect, it } from 'vitest';
import type { Face, Point } from '../../base/faces.ts';
import type { Pose } from '../../base/pose.ts';
import type { Body } from './body.ts';
import type { Limb } from './limbs.ts';
import { bodySkin, withMuscles } from './muscle-light.ts';

const [width, height] = [200, 260];
const photo = { width, height, data: new Uint8ClampedArray(width * height * 3).fill(160) };
const arm: Limb = {
  ...{ x: 150, y: 90, dx: 0, dy: 100, long: 100, half: 20 },
  ...{ isUpper: true, shown: 1, outer: 1 },
};
/**
 * A score of 0 keeps `bodySkin` from clearing hands and `reliefOf` from raising a trunk, so the
 * arm alone has muscles.
 */
const nowhere = { x: 0, y: 0, score: 0 };
const body: Body = {
  ...{ photo, outline: new Float32Array(width * height).fill(1), tall: 50, half: 50 },
  ...{ head: 0, shoulders: 90, waist: 160, hips: 220, feet: 259, middle: () => 100 },
  pose: new Proxy({} as Pose, { get: () => nowhere }),
  face: {
    ...{ score: 1, roll: 0, left: 80, right: 120, top: 20, bottom: 70 },
    // Evenly lit: the light comes from above.
    points: Array.from({ length: 468 }, (_, at): Point => [82 + (at % 36), 22 + (at % 46), 0]),
  } satisfies Face,
};

it('shades the muscles of a bare arm, and neither its sleeve nor the face', () => {
  const bare = Float32Array.from(photo.data.subarray(0, width * height), (_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    // The arm begins at row 90 but its skin at row 101: the rows between are sleeve.
    return y < 70 || (Math.abs(x - 150) < 20 && y > 100) ? 1 : 0;
  });
  const covers = { skin: bodySkin(body, bare, [arm], []), cloth: new Float32Array(width * height) };
  const made = withMuscles(body, covers, [arm], true, { tone: 1.2, shine: 0.6, cloth: 1 });
  const lightAt = (x: number, y: number) => made.data[(y * width + x) * 3] as number;
  const down = Array.from({ length: 100 }, (_, at) => lightAt(150, 105 + at));
  expect(Math.min(...down)).toBeLessThan(150);
  expect(Math.max(...down)).toBeGreaterThan(162);
  // The middle of the face, a place above the bare skin that the arm's relief still reaches, and
  // the background. In all three both masks are 0, which `withMuscles` skips, so the grey has to
  // stay exactly 160.
  expect([lightAt(100, 45), lightAt(150, 85), lightAt(60, 150)]).toEqual([160, 160, 160]);
});
