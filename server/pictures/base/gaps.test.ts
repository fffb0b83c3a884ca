import { expect, test } from 'vitest';
import { withoutSmallGaps } from './gaps.ts';

test('a small bright gap beside a head is closed in the dark colour of the hair, a large one stays open', () => {
  const [width, height] = [200, 200];
  const face = { left: 80, right: 120, top: 60, bottom: 110, points: [], score: 1, roll: 0 };
  const neighbour = { ...face, left: 160, right: 200 };
  const seen = (wide: number) => {
    const isGap = (at: number) => Math.abs((at % width) - 140) < wide && Math.abs(Math.floor(at / width) - 90) < 8;
    const data = new Uint8ClampedArray(width * height * 3);
    const mask = new Float32Array(width * height).map((_, at) => Number(!isGap(at)));
    for (let at = 0; at < mask.length; at++)
      data.fill(isGap(at) ? 240 : at % width < 140 ? 30 : 180, at * 3, at * 3 + 3);
    const own = withoutSmallGaps({ width, height, data }, mask, [face, neighbour]);
    const middle = 90 * width + 140;
    return [own.mask[middle], (own.photo.data[middle * 3] as number) < 80];
  };
  expect([seen(5), seen(20)]).toEqual([
    [1, true],
    [0, false],
  ]);
});
