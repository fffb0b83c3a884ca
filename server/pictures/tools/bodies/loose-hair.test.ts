/*
 * Paints a dark head on a light wall with a block below it, and checks whether one point in that
 * block comes back from `withTails` as hair.
 */
import { expect, it } from 'vitest';
import { withTails } from './loose-hair.ts';

it('finds the rest of a ponytail before a plain wall, but no large thing behind a head, nor its shadow', () => {
  const side = 200;
  const found = (tail: number, strands = [0, 0]) => {
    const data = new Uint8ClampedArray(side * side * 3).fill(220);
    const hair = new Float32Array(side * side);
    for (let at = 0; at < side * side; at++) {
      const [x, y] = [at % side, Math.floor(at / side)];
      const isHead = x > 60 && x < 120 && y > 30 && y < 90;
      if (isHead || (x > 60 && x < 60 + tail && y >= 90 && y < 90 + tail * 3))
        data.fill(40 + (x % 2) * (strands[Number(!isHead)] as number), at * 3, at * 3 + 3);
      hair[at] = Number(isHead);
    }
    return withTails({ data, width: side, height: side }, hair, hair, 80)[100 * side + 65];
  };
  // With `tall` at 80, no more than 3200 pixels may be added: 14 by 45 make 630, 35 by 108 make
  // 3780. Stripes on the head alone turn the block into a shadow.
  expect([found(15), found(36), found(15, [20, 20]), found(15, [20, 0])]).toEqual([1, 0, 1, 0]);
});
