/*
 * Runs calmAround on a made-up grey photo with one upright column as the body, plain at the head
 * and striped at the trunk, so one call reaches both ends of the scale.
 */
import { expect, it } from 'vitest';
import type { Body } from './body.ts';
import { calmAround } from './calm.ts';

it('tells blinds, which would be waves beside a slimmer waist, from a wall', () => {
  const [width, height] = [400, 400];
  const outline = new Float32Array(width * height).map((_, at) =>
    Math.abs((at % width) - 200) < 50 && at > 80 * width ? 1 : 0,
  );
  // Above the shoulders there is a plain wall.
  const data = new Uint8ClampedArray(width * height * 3).map((_, part) => {
    const y = Math.floor(part / 3 / width);
    // The stripes begin at row 181. The head is measured above row 175 and compares rows 2 apart,
    // so it meets none.
    return y > 180 && y % 8 < 3 ? 120 : 220;
  });
  const face = { score: 1, roll: 0, points: [], left: 170, right: 230, top: 90, bottom: 150 };
  const body = { photo: { width, height, data }, outline, face, tall: 60, head: 80, shoulders: 175, hips: 350 };
  expect(calmAround(body as unknown as Body)).toEqual({ head: 1, trunk: 0 });
});
