/*
 * Checks on a drawn scene that `isInNight` tells a night from a dim room.
 */
import { expect, it } from 'vitest';
import type { Face } from '../base/faces.ts';
import { isInNight } from './own-night.ts';

const side = 100;
const face = { left: 35, right: 65, top: 30, bottom: 70, points: [] } as unknown as Face;

it.each([
  ['a night with a few lamps', 6, true],
  ['a dim room', 45, false],
] as const)('tells hair that is lost in the dark: %s', (_, around, expected) => {
  const mask = new Float32Array(side * side).map((_, at) => Number(at % side >= 30 && at % side < 70));
  // Lamps fill columns 0 to 9. Points are taken from column 6 on, every 3: beside the body 14 of
  // 16 in a row are dark, 0.875, just above `most`.
  const data = new Uint8ClampedArray(side * side * 3).map((_, part) => {
    const at = Math.floor(part / 3);
    if (mask[at]) return 160;
    return at % side < 10 ? 240 : around;
  });
  expect(isInNight({ photo: { width: side, height: side, data }, mask, faces: [face] })).toBe(expected);
});
