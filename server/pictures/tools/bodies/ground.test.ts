/*
 * Checks how a requested change of figure is held back by what stands behind the body. Each case
 * paints a grey photo, asks for the same head and waist change, and compares the still flag and
 * waist that come back.
 */
import { expect, it } from 'vitest';
import type { Body } from './body.ts';
import { settled } from './ground.ts';

/** Somebody before a wall of one colour, with what `paint` adds. */
function bodyBefore(paint: (x: number, y: number) => number | undefined): Body {
  const [width, height] = [500, 500];
  // The bounds are strict: columns 201 to 299 down to row 199, then 141 to 359.
  const isThere = (x: number, y: number) => Math.abs(x - 250) < (y < 200 ? 50 : 110) && y > 70;
  const outline = new Float32Array(width * height).map((_, at) =>
    isThere(at % width, Math.floor(at / width)) ? 1 : 0,
  );
  // All three channels of a pixel get one value, and paint can't cover the body.
  const data = new Uint8ClampedArray(width * height * 3).map((_, part) => {
    const at = Math.floor(part / 3);
    return outline[at] ? 90 : (paint(at % width, Math.floor(at / width)) ?? 200);
  });
  const face = { left: 205, right: 295, top: 90, bottom: 190 };
  return { photo: { width, height, data }, outline, face, tall: 100, head: 70, hips: 499 } as unknown as Body;
}

it.each([
  ['a plain wall', () => undefined, false, -0.2],
  [
    'a wall with a lock of hair',
    (x: number, y: number) => (x > 300 && x < 306 && y < 180 ? 40 : undefined),
    false,
    -0.2,
  ],
  ['a horizon', (_: number, y: number) => (y > 130 ? 120 : undefined), true, -0.2],
  ['a bright tube', (x: number) => (x > 385 && x < 397 ? 20 : undefined), false, 0],
])('before %s changes only what leaves no trace', (_, paint, still, waist) => {
  // The tube starts 27 columns beside the trunk and turns the waist from -0.2 to 0, without still.
  const { figure } = settled(bodyBefore(paint), { head: -0.05, waist: -0.2 });
  expect([figure.still, figure.waist]).toEqual([still, waist]);
});
