import { expect, it } from 'vitest';
import { withTail } from './tails.ts';

const [width, height] = [240, 160];
const isBody = (x: number, y: number) => x >= 90 && x < 200 && y >= 40 && y < 130;
const isTail = (x: number, y: number) => x >= 50 && x < 90 && Math.abs(y - 110) < 9;

it('gives an animal the tail that its frame holds and its outline misses', async () => {
  const data = new Uint8ClampedArray(width * height * 3);
  const outline = new Float32Array(width * height);
  for (let at = 0; at < outline.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    data.set(isTail(x, y) ? [60, 70, 85] : isBody(x, y) ? [150, 90, 50] : [205, 190, 140], at * 3);
    outline[at] = Number(isBody(x, y));
  }
  const photo = { width, height, data };
  const seen = async (left: number) => {
    const whole = await withTail(photo, outline, { left, top: 40, right: 200, bottom: 130 });
    return [whole[110 * width + 65], whole[80 * width + 65]].map((cover) => (cover as number) > 0.5);
  };
  expect([await seen(50), await seen(90)]).toEqual([
    [true, false],
    [false, false],
  ]);
});
