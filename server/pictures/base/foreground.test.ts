import { expect, it } from 'vitest';
import { withFineEdges } from './foreground.ts';

const [width, height] = [200, 200];
const isBody = (x: number, y: number) => Math.abs(x - 80) < 40 && y > 20;
const isHand = (x: number, y: number) => x >= 120 && x < 150 && Math.abs(y - 100) < 8;
const isGap = (x: number, y: number) => x > 20 && x <= 40 && Math.abs(y - 150) < 12;

const drawn = (valueAt: (x: number, y: number) => number) =>
  new Float32Array(width * height).map((_, at) => valueAt(at % width, Math.floor(at / width)));

it('gives people back the hand that only the foreground has, but no wall beside an arm', () => {
  const photo = { width, height, data: new Uint8ClampedArray(width * height * 3) };
  for (let at = 0; at < width * height; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    photo.data.set(isBody(x, y) ? [40, 60, 120] : isHand(x, y) ? [190, 130, 100] : [230, 230, 225], at * 3);
  }
  const people = drawn((x, y) => Number(isBody(x, y)));
  const foreground = drawn((x, y) => Number(isBody(x, y) || isHand(x, y) || isGap(x, y)));
  const outline = withFineEdges(photo, people, foreground);
  const [hand, gap] = [outline[100 * width + 140] as number, outline[150 * width + 28] as number];
  expect([hand > 0.9, gap < 0.1]).toEqual([true, true]);
});
