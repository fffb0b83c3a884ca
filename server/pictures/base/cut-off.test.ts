import { expect, it } from 'vitest';
import { cutOffIn } from './cut-off.ts';
import type { Face } from './faces.ts';

const size = { width: 200, height: 300 };
const face = { left: 70, right: 110, top: 40, bottom: 90 } as Face;

it('leaves out half a neighbour, but no trousers that the foreground hardly sees', () => {
  const people = new Float32Array(size.width * size.height);
  const foreground = people.slice();
  for (let at = 0; at < people.length; at++) {
    const [x, y] = [at % size.width, Math.floor(at / size.width)];
    const [isOwn, isNeighbour] = [Math.abs(x - 90) < 45 && y > 30, x > 160 && y > 60];
    people[at] = Number(isOwn || isNeighbour);
    foreground[at] = isOwn && y < 220 ? 1 : 0.2;
  }
  const others = cutOffIn(people, foreground, size, [face]);
  const [neighbour, trousers] = [others?.[150 * size.width + 185], others?.[280 * size.width + 90]];
  expect([neighbour, trousers]).toEqual([1, 0]);
});
