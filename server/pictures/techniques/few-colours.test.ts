/*
 * Checks how far `mattHair` pulls a light stripe towards the hair around it, by the lightness of
 * one pixel in the stripe's middle.
 */
import { expect, it } from 'vitest';
import type { Face } from '../base/faces.ts';
import { lightness } from '../base/planes.ts';
import { mattHair } from './hair.ts';

it.each([
  ['pale light on black hair goes', [26, 22, 20], [225, 222, 215], 57],
  ['a fair lock in dark hair stays', [46, 34, 26], [196, 140, 84], 149],
  ['a white side of grey hair comes a little closer to the rest', [150, 150, 150], [235, 235, 235], 212],
] as const)('%s', (_, hair, spot, expected) => {
  const data = new Uint8ClampedArray(60 * 60 * 3);
  // The stripe fills columns 25 to 35 of 60, and the mask counts everything as hair.
  for (let at = 0; at < 3600; at++) data.set(at % 60 > 24 && at % 60 < 36 ? spot : hair, at * 3);
  const face = { left: 0, right: 60 } as Face;
  const matt = mattHair({ data, width: 60, height: 60 }, new Float32Array(3600).fill(1), [face]);
  // A precision of -1 allows a difference below 5, so 57 stands for about 52 to 62.
  expect(lightness(matt.data, (30 * 60 + 30) * 3)).toBeCloseTo(expected, -1);
});
