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
    data.set(isDark ? [25, 20, 20] : isFace ? [210, 160, 130] : toLens < 25 ? [140, 185, 194] : wall, at * 3);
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
  expect(at(120, 180)).toBeLessThan(0.3);
  expect(at(104, 180)).toBeGreaterThan(0.8);
  expect(at(200, 250)).toBe(1);
});

test('leaves whoever wears none as they are', () => {
  const bare = wearer(false);
  expect(withClearLenses(bare)).toBe(bare);
});
