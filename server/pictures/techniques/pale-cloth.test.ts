import { expect, it } from 'vitest';
import type { Face } from '../base/faces.ts';
import { withPaleCloth } from './pale-cloth.ts';

it.each([
  ['a cream skirt in warm light is cloth', [132, 99, 63], 0],
  ['bare legs stay skin', [140, 88, 58], 1],
  ['so do legs in the shade', [70, 48, 36], 1],
  ['and those that a flash has bleached', [250, 238, 226], 1],
] as const)('%s', (_, below, expected) => {
  const [width, height] = [80, 160];
  const data = new Uint8ClampedArray(width * height * 3);
  for (let at = 0; at < width * height; at++) data.set(at < width * 90 ? [130, 82, 54] : below, at * 3);
  const none = new Float32Array(width * height);
  const parts = { hair: none, skin: none.map(() => 1), clothes: none };
  const face = { left: 20, right: 60, top: 5, bottom: 45 } as Face;
  const people = { photo: { data, width, height }, mask: parts.skin, faces: [face] };
  const { skin, clothes } = withPaleCloth(parts, people);
  expect(skin[140 * width + 40]).toBeCloseTo(expected, 1);
  expect(clothes[140 * width + 40]).toBeCloseTo(1 - expected, 1);
  expect(skin[30 * width + 40]).toBe(1);
});
