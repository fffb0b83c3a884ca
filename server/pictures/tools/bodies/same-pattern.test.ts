import { expect, test } from 'vitest';
import { isOnlyPart } from './same-pattern.ts';

const [width, height, tall] = [60, 80, 30];
const checked = (at: number) => (at % 6 < 3 === Math.floor(at / width) % 6 < 3 ? 230 : 30);

test.each([
  ['a checked dress goes on below what was found of it', checked, checked, true],
  ['black trousers are no part of a checked shirt', checked, () => 30, false],
  ['plain trousers in the colour of a plain shirt are no part of it', () => 90, () => 90, false],
])('%s', (_, above, below, isPart) => {
  const [worn, rest] = [new Float32Array(width * height), new Float32Array(width * height)];
  const data = new Uint8ClampedArray(width * height * 3);
  for (let at = 0; at < worn.length; at++) {
    const isAbove = at < worn.length / 2;
    (isAbove ? worn : rest)[at] = 1;
    data.fill(isAbove ? above(at) : below(at), at * 3, at * 3 + 3);
  }
  expect(isOnlyPart({ data, width, height }, worn, rest, tall)).toBe(isPart);
});
