import { expect, it } from 'vitest';
import { reformed } from './layer.ts';

const [width, height] = [120, 90];
/** A red body before a wall with stripes. */
const isBody = (x: number) => x >= 40 && x < 80;
const wall = (y: number) => (Math.floor(y / 10) % 2 ? 200 : 60);
const colourOf = (x: number, y: number) => (isBody(x) ? [220, 20, 20] : [wall(y), wall(y), wall(y)]);
const photo = {
  ...{ width, height },
  data: Uint8ClampedArray.from({ length: width * height * 3 }, (_, at) => {
    const place = Math.floor(at / 3);
    return colourOf(place % width, Math.floor(place / width))[at % 3] as number;
  }),
};
const people = new Float32Array(width * height).map((_, at) => Number(isBody(at % width)));
const redIn = (data: Uint8ClampedArray, y: number) =>
  Array.from({ length: width }, (_, x) => (y * width + x) * 3).filter(
    (at) => (data[at] as number) - (data[at + 1] as number) > 100,
  ).length;

it.each([
  ['slimmer', 0.7],
  ['broader', 1.3],
])('makes somebody %s before a wall that stays as it is', async (_, by) => {
  const { data } = await reformed(photo, people, (x, y) => [60 + (x - 60) / by, y]);
  for (const y of [5, 45, 75]) {
    expect(Math.abs(redIn(data, y) - 40 * by)).toBeLessThan(5);
    for (const x of [5, 30, 90, 115]) {
      const at = (y * width + x) * 3;
      expect([...data.slice(at, at + 3)]).toEqual(colourOf(x, y));
    }
  }
});

it('fills what comes out from behind somebody with the wall', async () => {
  const { data } = await reformed(photo, people, (x, y) => [60 + (x - 60) / 0.7, y]);
  for (const y of [5, 25, 45]) expect(Math.abs((data[(y * width + 42) * 3 + 1] as number) - wall(y))).toBeLessThan(40);
});
