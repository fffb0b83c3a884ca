import { expect, it } from 'vitest';
import type { Face, Point } from '../base/faces.ts';
import { lightness } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { inOwnTone } from './own-tone.ts';

const side = 60;
const flat = (colour: readonly number[], lower = colour) => {
  const data = new Uint8ClampedArray(side * side * 3);
  for (let at = 0; at < side * side; at++) data.set(at < side * 50 ? colour : lower, at * 3);
  return { data, width: side, height: side };
};
const face = { left: 15, right: 45, top: 10, bottom: 45, points: [] as Point[] } as unknown as Face;

it.each([
  ['brown skin that a drawing made lighter gets its own tone back', [118, 78, 58], [160, 115, 90], 88],
  ['what became darker stays', [118, 78, 58], [90, 60, 45], 67],
  ['pale skin may get fresher', [235, 200, 180], [245, 215, 198], 222],
] as const)('%s', (_, own, drawn, expected) => {
  const photo = flat(own);
  const skin = new Float32Array(side * side).fill(1, 0, side * 50);
  const people: People = { photo, mask: new Float32Array(side * side).fill(1), faces: [face], marks: { skin } };
  const picture = inOwnTone(flat(drawn, [250, 250, 250]), photo, people);
  expect(lightness(picture.data, (20 * side + 30) * 3)).toBeCloseTo(expected, -1);
  expect(lightness(picture.data, (55 * side + 30) * 3)).toBeCloseTo(250, 0);
});
