import { expect, it } from 'vitest';
import type { Face } from '../base/faces.ts';
import { isFlashed } from './flash.ts';

const side = 100;
const face = { left: 30, right: 70, top: 25, bottom: 75, points: [] } as unknown as Face;

it.each([
  ['evenly lit people in the dark', [180, 180, 30], true],
  ['a lamp on one side', [200, 110, 30], false],
  ['a bright day', [180, 180, 190], false],
] as const)('tells a flash by %s', (_, [left, right, around], expected) => {
  const mask = new Float32Array(side * side).map((_, at) => Number(at % side >= 25 && at % side < 75));
  const data = new Uint8ClampedArray(side * side * 3).map((_, part) => {
    const at = Math.floor(part / 3);
    if (!mask[at]) return around;
    return at % side < side / 2 ? left : right;
  });
  expect(isFlashed({ photo: { width: side, height: side, data }, mask, faces: [face] })).toBe(expected);
});
