import { expect, it } from 'vitest';
import { cutOffIn } from './cut-off.ts';
import type { Face } from './faces.ts';

const [width, height] = [200, 300];
const face = { left: 70, right: 110, top: 40, bottom: 90 } as Face;
const neighbour = { left: 150, right: width, top: 60, bottom: height, kind: 0, score: 0.3 };

it('leaves out half a neighbour who touches somebody, but no arm that the photo cuts off, nor trousers that the foreground hardly sees', () => {
  const [people, foreground] = [new Float32Array(width * height), new Float32Array(width * height)];
  const data = new Uint8ClampedArray(people.length * 3);
  for (let at = 0; at < people.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    const isNeighbour = x > 160 && y > 60;
    const isOwn = !isNeighbour && ((x > 50 && x < 161 && y > 30) || (x < 51 && y > 120 && y < 160));
    people[at] = Number(isOwn || isNeighbour);
    foreground[at] = isOwn && y < 220 ? 0.99 : 0.3;
    data.fill(isNeighbour ? 200 : 90, at * 3, at * 3 + 3);
  }
  const others = cutOffIn(people, foreground, { width, height, data }, [face], [[neighbour], [neighbour]]);
  const at = (x: number, y: number) => others?.[y * width + x];
  expect([at(185, 150), at(155, 150), at(5, 140), at(90, 280)]).toEqual([1, 0, 0, 0]);
});
