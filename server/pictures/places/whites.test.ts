/*
 * Lights one flat colour by a fire and checks by how much its blue still exceeds its red.
 */
import { expect, it } from 'vitest';
import type { Face } from '../base/faces.ts';
import type { Light } from './light.ts';
import { inWarmLight } from './whites.ts';

const size = { width: 8, height: 8 };
const fire: Light = { key: [1.4, 0.95, 0.6], from: [0.5, 0, 0.8], around: [0.3, 0.3, 0.3] };
const face: Face = {
  score: 1,
  points: Array.from({ length: 468 }, () => [0, 0, 0]),
  roll: 0,
  left: 0,
  right: 1,
  top: 0,
  bottom: 1,
};

// The last number is blue minus red: 203 - 171 = 32 and 130 - 40 = 90 stay, while pale cloth under
// a flash drops to about 6.
it.each([
  ['pale cloth that a flash made bluish', [171, 188, 203], true, 6],
  ['the same without a flash', [171, 188, 203], false, 32],
  ['blue jeans', [40, 70, 130], true, 90],
])('leaves %s as blue as it looks at a fire', async (_, colour, isFlashed, blue) => {
  const data = Uint8ClampedArray.from({ length: 64 * 3 }, (_, at) => colour[at % 3] as number);
  const people = { photo: { ...size, data }, mask: new Float32Array(64).fill(1), faces: [face] };
  const { photo } = await inWarmLight(people, fire, isFlashed);
  // All points of the face lie at the origin, so the last pixel is far from its mouth.
  const [red = 0, , last = 0] = photo.data.subarray(63 * 3);
  expect(Math.abs(last - red - blue)).toBeLessThan(5);
});
