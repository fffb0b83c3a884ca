import { expect, it } from 'vitest';
import type { Face, Point } from './faces.ts';
import type { Photo } from './photo.ts';
import { seen } from './seen.ts';
import { wellLit, withoutVeil } from './tone.ts';

const side = 40;
const [left, right, top, bottom] = [10, 30, 5, 20];
const points = Array.from({ length: 478 }, (): Point => [20, 12, 0]);
points[10] = [20, top, 0];
points[152] = [20, bottom, 0];
points[234] = [left, 12, 0];
points[454] = [right, 12, 0];
const face = { left, right, top, bottom, points } as Face;

/** A face above a shirt, both in one grey. */
function taken(skin: number, shirt: number): Photo {
  const data = new Uint8ClampedArray(side * side * 3).fill(skin, 0, side * 20 * 3).fill(shirt, side * 20 * 3);
  return { data, width: side, height: side };
}

it.each([
  ['in too little light', 80, 120, 'lighter'],
  ['with dark skin and a white shirt', 80, 245, 'as it was'],
  ['in good light', 160, 120, 'as it was'],
  ['with a flash', 225, 245, 'darker'],
])('makes the most of a face %s', (_, skin, shirt, wanted) => {
  const made = wellLit(taken(skin, shirt), new Float32Array(side * side).fill(1), [face]);
  const change = (made.data[(10 * side + 20) * 3] as number) - skin;
  expect(change > 8 ? 'lighter' : change < -8 ? 'darker' : 'as it was').toBe(wanted);
});

it('deepens no wrinkle where a flash made a face too light', () => {
  const photo = taken(215, 245);
  const line = (10 * side + 20) * 3;
  photo.data.fill(150, line, line + 3);
  const { data } = wellLit(photo, new Float32Array(side * side).fill(1), [face]);
  expect(data[line + 3]).toBeLessThan(205);
  expect((data[line] as number) / (data[line + 3] as number)).toBeGreaterThan(150 / 215 - 0.01);
});

it('brings a spot that the sun has burnt on a face near to the skin around it', () => {
  const photo = taken(0, 120);
  for (let at = 0; at < side * 20 * 3; at += 3) photo.data.set([190, 135, 105], at);
  const spot = (14 * side + 18) * 3;
  for (const row of [0, 1, 2]) photo.data.fill(252, spot + row * side * 3, spot + row * side * 3 + 9);
  const { data } = wellLit(photo, new Float32Array(side * side).fill(1), [face]);
  const [light, , yellow] = seen(data, spot + side * 3 + 3);
  const [around] = seen(data, spot - 5 * side * 3);
  expect(light - around).toBeGreaterThan(0.05);
  expect(light - around).toBeLessThan(0.25);
  expect(yellow).toBeGreaterThan(0.02);
});

it('leaves black cloth grey below brown skin', () => {
  const photo = taken(34, 34);
  for (let at = 0; at < side * 20 * 3; at += 3) photo.data.set(at < side * 3 ? [26, 20, 14] : [110, 70, 50], at);
  const { data } = withoutVeil(photo, new Float32Array(side * side).fill(1), [face]);
  const last = data.slice(-3);
  expect(Math.max(...last) - Math.min(...last)).toBeLessThan(4);
});
