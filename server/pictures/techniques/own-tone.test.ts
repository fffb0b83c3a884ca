import { expect, it } from 'vitest';
import type { Face, Point } from '../base/faces.ts';
import { lightness } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { inEvenTint, inOwnTone } from './own-tone.ts';

const side = 60;
const flat = (colour: readonly number[], lower = colour) => {
  const data = new Uint8ClampedArray(side * side * 3);
  for (let at = 0; at < side * side; at++) data.set(at < side * 50 ? colour : lower, at * 3);
  return { data, width: side, height: side };
};
const face = { left: 15, right: 45, top: 10, bottom: 45, points: [] as Point[] } as unknown as Face;

it.each([
  ['brown skin that a drawing made lighter gets its own tone back', [118, 78, 58], [160, 115, 90], 88],
  ['what became darker gets its light back', [118, 78, 58], [100, 66, 50], 88],
  ['pale skin may get fresher', [235, 200, 180], [245, 215, 198], 222],
] as const)('%s', (_, own, drawn, expected) => {
  const photo = flat(own);
  const skin = new Float32Array(side * side).fill(1, 0, side * 50);
  const people: People = { photo, mask: new Float32Array(side * side).fill(1), faces: [face], marks: { skin } };
  const picture = inOwnTone(flat(drawn, [250, 250, 250]), photo, people);
  expect(lightness(picture.data, (20 * side + 30) * 3)).toBeCloseTo(expected, -1);
  expect(lightness(picture.data, (55 * side + 30) * 3)).toBeCloseTo(250, 0);
});

it.each([
  ['dyed hair keeps its colour, in the light and in the shade', [20, 140, 180], [90, 220, 210], 3],
  ['what is left of coloured light in brown hair goes', [60, 80, 70], [120, 80, 60], 0.5],
] as const)('%s', async (_, shade, light, least) => {
  const photo = flat(light, shade);
  for (let at = 0; at < side * side; at += 2) photo.data.set(shade, at * 3);
  const all = new Float32Array(side * side).fill(1);
  const { data } = await inEvenTint(photo, { photo, mask: all, faces: [], marks: { hair: all } });
  const [red, , blue] = data.subarray(0, 3) as unknown as [number, number, number];
  expect(blue / red > 1).toBe(least > 1);
  expect(blue / red).toBeGreaterThan(least);
});
