/*
 * Checks wallInHair on dark hair before a blue wall, which shows fully through stripes on the
 * right and only tints the hair on the left.
 */
import { expect, it } from 'vitest';
import { wallInHair } from './wall-in-hair.ts';

it('opens hair where the wall is seen between locks, and not where it only lights them', async () => {
  const [width, height] = [400, 400];
  const wall = [60, 130, 230];
  const hair = [34, 28, 24];
  const data = new Uint8ClampedArray(width * height * 3);
  const outline = new Float32Array(width * height).map((_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    const isHead = Math.hypot(x - 200, y - 200) < 120;
    const isGap = x > 280 && y % 12 < 4;
    // Even tint has a mean square over mean of about its own share: 0.35 is below 0.42, so it
    // fades to nothing.
    const share = !isHead || isGap ? 1 : x < 120 ? 0.35 : 0;
    data.set(
      hair.map((own, part) => own * (1 - share) + (wall[part] as number) * share),
      at * 3,
    );
    return Number(isHead);
  });
  const found = await wallInHair({ data, width, height }, outline, outline);
  const [gap, lit] = [found[194 * width + 312] as number, found[200 * width + 86] as number];
  expect([gap > 0.6, lit < 0.05]).toEqual([true, true]);
});
