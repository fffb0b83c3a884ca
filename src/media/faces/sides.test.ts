import { expect, test } from 'vitest';
import type { Point } from '../../platform/detection';
import { sidesOf } from './sides';

test('the sides of a face lie at its ears; of one that looks aside, a fifth of its width from the nose', () => {
  const mesh: Point[] = Array.from({ length: 478 }, () => [50, 50]);
  mesh[234] = [10, 40];
  mesh[454] = [55, 42];
  mesh[176] = [40, 90];
  mesh[400] = [60, 91];
  expect(sidesOf(mesh, { left: 0, top: 0, right: 100, bottom: 100 })).toEqual({
    left: [
      [10, 40],
      [40, 90],
    ],
    right: [
      [70, 42],
      [60, 91],
    ],
  });
});
