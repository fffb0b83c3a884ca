import { expect, it } from 'vitest';
import type { Face } from './faces.ts';
import { trousersIn } from './voted.ts';

const size = { width: 60, height: 100 };

/** A face as high as `tall`, and a body below it, down to `end`. The net for selfies takes the ground for somebody as well. */
function trousersBelow(tall: number, end: number) {
  const face = { left: 30 - tall / 2, right: 30 + tall / 2, top: 5, bottom: 5 + tall } as Face;
  const people = new Float32Array(size.width * size.height);
  for (let at = 0; at < people.length; at++) {
    const [x, y] = [at % size.width, Math.floor(at / size.width)];
    people[at] = Number(Math.abs(x - 30) < tall / 2 && y >= 5 && y < end);
  }
  return trousersIn(people, new Float32Array(people.length).fill(1), size, [face]);
}

it('sees trousers below a shirt, but none below a chin', () => {
  expect(trousersBelow(16, 94)?.[97 * size.width + 30]).toBe(1);
  expect(trousersBelow(80, 85)).toBeUndefined();
});
