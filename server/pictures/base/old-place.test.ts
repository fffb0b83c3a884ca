/*
 * Lays a patch beside an upright body and checks whether it is taken out of the outline, once in
 * the photo's own grey and once in a lighter one, while the body stays.
 */
import { expect, test } from 'vitest';
import { withoutOldPlace } from './old-place.ts';

const [width, height] = [200, 200];
const body = (x: number, y: number) => x >= 80 && x < 120 && y >= 30;
/**
 * 750 pixels beside 6800 of the body: a tenth of the outline, below the share that would keep it.
 */
const beside = (x: number, y: number) => x >= 120 && x < 145 && y >= 110 && y < 140;
const plane = (at: (x: number, y: number) => number) =>
  Float32Array.from({ length: width * height }, (_, index) => at(index % width, Math.floor(index / width)));

test.each([
  ['a piece of a sofa, which goes on beyond the outline', 90, 0],
  ['a ball under an arm, which ends there', 200, 1],
])('%s', (_, light, left) => {
  const data = new Uint8ClampedArray(width * height * 3).fill(90);
  // Grey 200 on 90 changes by 330 over the three colours, where more than 60 makes an edge.
  for (let at = 0; at < width * height; at++)
    if (beside(at % width, Math.floor(at / width))) data.fill(light, at * 3, at * 3 + 3);
  const outline = plane((x, y) => Number(body(x, y) || beside(x, y)));
  const face = { left: 88, right: 112, top: 35, bottom: 65, points: [], score: 1, roll: 0 };
  const own = withoutOldPlace(
    { width, height, data },
    outline,
    plane((x, y) => Number(body(x, y))),
    outline,
    [face],
  );
  expect(own[125 * width + 132]).toBeCloseTo(left, 1);
  expect(own[125 * width + 100]).toBe(1);
});
