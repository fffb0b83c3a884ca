/*
 * Draws a face, a hat and a half-hidden head in flat colours, then lets wholeOf grow a known piece
 * of that head. Single pixels show whether the growth fills the head and stops where another
 * colour begins.
 */
import { expect, it } from 'vitest';
import { wholeOf } from './half-heads.ts';

it('finds all of the head behind somebody, up to the ear, but nothing of the hat above it', () => {
  const [width, height] = [200, 200];
  const isFace = (x: number, y: number) => Math.hypot((x - 120) / 24, (y - 90) / 32) < 1;
  const isHat = (x: number, y: number) => x > 80 && x < 160 && y > 30 && y <= 66;
  const isHead = (x: number, y: number) => x > 76 && x < 120 && y > 66 && y < 126 && !isFace(x, y);
  // The strip from x = 92 and the rows up to y = 78 are left for wholeOf to find.
  const isKnown = (x: number, y: number) => isHead(x, y) && x < 92 && y > 78;
  const data = new Uint8ClampedArray(width * height * 3);
  const sure = new Uint8Array(width * height);
  const mask = new Float32Array(width * height).map((_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    if (isFace(x, y)) data.set([210, 160, 130], at * 3);
    else if (isHat(x, y)) data.set([120, 150, 200], at * 3);
    else if (isHead(x, y)) data.set([60, 45, 40], at * 3);
    sure[at] = Number(isKnown(x, y));
    return Number(isFace(x, y) || isHat(x, y) || isHead(x, y));
  });
  const face = { left: 96, top: 58, right: 144, bottom: 122, points: [], score: 1, roll: 0 };
  const piece = [...sure.keys()].filter((at) => sure[at]);
  const whole = new Set(wholeOf(piece, sure, { photo: { data, width, height }, mask, faces: [face] }, face));
  const has = (x: number, y: number) => whole.has(y * width + x);
  // Only the first pixel was known. Neighbours of one colour are bound by 102, those across the
  // rim of hat or face by 2, so the cut runs there.
  expect([has(84, 100), has(90, 72), has(97, 70)]).toEqual([true, true, true]);
  expect([has(84, 60), has(104, 90)]).toEqual([false, false]);
});
