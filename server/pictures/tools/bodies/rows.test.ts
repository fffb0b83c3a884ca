import { expect, it } from 'vitest';
import type { Body } from './body.ts';
import { rowsOf } from './rows.ts';

const [width, height] = [10, 1000];
/** Where a row of the photo is in the result. */
const placeOf = (rows: Float32Array, y: number) => rows.findIndex((from) => from >= y);

it.each([
  ['rises where there is room above', { head: 200, feet: 960 }, { head: 'up', hips: 'up', feet: 'same' }],
  ['gets longer legs where there is none', { head: 20, feet: 980 }, { head: 'same', hips: 'up', feet: 'same' }],
  ['goes on below the photo', { head: 20, feet: 999 }, { head: 'same', hips: 'down', feet: 'down' }],
])('makes somebody taller, who %s', (_, { head, feet }, expected) => {
  const tall = 90;
  const people = Float32Array.from({ length: width * height }, (_, at) =>
    Number(at >= head * width && at < (feet + 1) * width),
  );
  const chin = head + 120;
  const hips = chin + 280;
  const body = { photo: { width, height }, tall, face: { bottom: chin }, waist: chin + 170, hips } as unknown as Body;
  const rows = rowsOf([body], people, 0.2);
  const moved = (y: number) => {
    const place = placeOf(rows, y);
    if (place < 0) return 'down';
    return Math.abs(place - y) < 12 ? 'same' : place < y ? 'up' : 'down';
  };
  expect({ head: moved(head), hips: moved(hips), feet: moved(feet) }).toEqual(expected);
  const face = placeOf(rows, chin) - placeOf(rows, head);
  expect(Math.abs(face - 120)).toBeLessThan(3);
});
