/*
 * Checks when withSurrounded, which changes `worn` in place, hands a strip of other cloth back to
 * the garment around it.
 */
import { expect, test } from 'vitest';
import { withSurrounded } from './strays.ts';

const [width, height, waist] = [60, 80, 30];

// Of the strip's 80 rim pixels the skirt holds all, the top only the 20 above it, and over 70% are
// needed. The jacket's strip starts above the waist, so it is skipped.
test.each([
  ['a skirt is whole again', 50, 80, true],
  ['jeans below a top keep their colour', 50, 50, false],
  ['a shirt in a jacket keeps its colour', 10, 80, false],
] as const)('%s', (_, top, hem, isOwn) => {
  const [worn, rest] = [new Float32Array(width * height), new Float32Array(width * height)];
  for (let at = 0; at < worn.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    if (x >= 20 && x < 40 && y >= top) rest[at] = 1;
    else if (y < hem) worn[at] = 1;
  }
  withSurrounded(worn, rest, width, waist);
  expect(worn[70 * width + 30]).toBe(isOwn ? 1 : 0);
});
