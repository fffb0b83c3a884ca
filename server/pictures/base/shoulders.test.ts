import { expect, it } from 'vitest';
import type { Face } from './faces.ts';
import { shouldersIn } from './shoulders.ts';

const [width, height] = [160, 160];
const face = { left: 62, right: 98, top: 30, bottom: 76 } as Face;
const plane = (valueAt: (x: number, y: number) => number) =>
  Float32Array.from({ length: width * height }, (_, at) => valueAt(at % width, Math.floor(at / width)));

it('gives back a sleeve that was torn off through even cloth, but no neighbour', async () => {
  const isJacket = (x: number, y: number) => y > 85 && x > 25 && x < 125;
  const isNeighbour = (x: number, y: number) => y > 85 && x >= 125;
  const data = new Uint8ClampedArray(width * height * 3).fill(200);
  for (let at = 0; at < width * height; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    if (isJacket(x, y)) data.set([30, 32, 40], at * 3);
    if (isNeighbour(x, y)) data.set([40, 60, 150], at * 3);
  }
  const people = plane((x, y) => Number(isJacket(x, y) && x > 55));
  const person = plane((x, y) => Number(isJacket(x, y) || isNeighbour(x, y)));
  const found = await shouldersIn(
    people,
    person,
    plane(() => 0),
    { data, width, height },
    [face],
  );
  const seenAt = (x: number) => found?.[120 * width + x];
  expect([seenAt(35), seenAt(50), seenAt(12), seenAt(135)]).toEqual([1, 1, 0, 0]);
});
