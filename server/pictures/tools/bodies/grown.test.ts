/*
 * Paints figures and backgrounds in a few flat greys, runs `grown` on them and measures the result
 * by counting pixels of one grey along a row, or by finding the darkest row in a column. Outline
 * and photo come from the same rule, so they agree to the pixel.
 */
import { expect, it } from 'vitest';
import type { Body } from './body.ts';
import { grown } from './grown.ts';

it('makes a body broader beside its head, and leaves a door frame straight', () => {
  const [width, height] = [400, 400];
  const isThere = (x: number, y: number) => (y < 150 ? Math.abs(x - 200) < 25 && y > 70 : Math.abs(x - 200) < 80);
  const outline = new Float32Array(width * height).map((_, at) =>
    isThere(at % width, Math.floor(at / width)) ? 1 : 0,
  );
  const data = new Uint8ClampedArray(width * height * 3).map((_, part) => {
    const at = Math.floor(part / 3);
    return outline[at] ? 90 : at % width > 340 ? 30 : 200;
  });
  const face = { score: 1, roll: 0, points: [], left: 175, right: 225, top: 80, bottom: 145 };
  const body = { photo: { width, height, data }, outline, face, head: 70, hips: 399, feet: 399 } as unknown as Body;
  const made = grown(body, [face], 0.3, 0);
  const count = (from: Uint8ClampedArray, y: number, colour: number) =>
    Array.from({ length: width }, (_, x) => from[(y * width + x) * 3] as number).filter(
      (value) => Math.abs(value - colour) < 25,
    ).length;
  // As painted, the trunk is 159 columns broad and the head 49, about 3.2 times as much; the trunk
  // has to gain more than a tenth on the head.
  expect(count(made.data, 300, 90) / count(made.data, 110, 90)).toBeGreaterThan(3.2 * 1.1);
  // Rows above the head, beside it and beside the trunk must hold equally many columns of the
  // frame, or its edge would have a bend.
  const frame = [20, 110, 200, 300, 390].map((y) => count(made.data, y, 30));
  expect(new Set(frame).size).toBe(1);
});

it('makes somebody taller whom the lower edge cuts off, and leaves the upper edge and the head as they are', () => {
  const [width, height, belt] = [300, 400, 300];
  const isThere = (x: number, y: number) => (y < 120 ? Math.abs(x - 150) < 40 && y > 12 : true);
  const outline = new Float32Array(width * height).map((_, at) =>
    isThere(at % width, Math.floor(at / width)) ? 1 : 0,
  );
  const data = new Uint8ClampedArray(width * height * 3).map((_, part) => {
    const at = Math.floor(part / 3);
    return Math.abs(Math.floor(at / width) - belt) < 6 ? 20 : outline[at] ? 90 : 200;
  });
  const face = { score: 1, roll: 0, points: [], left: 115, right: 185, top: 30, bottom: 110 };
  const body = { photo: { width, height, data }, outline, face, head: 13, hips: 330, feet: 399 } as unknown as Body;
  const made = grown(body, [face], 0, 0.2);
  const column = Array.from({ length: height }, (_, y) => made.data[(y * width + 150) * 3] as number);
  // The belt is painted from row 295 on and `indexOf` gives the first darkest row, so it has to
  // sink by more than 25 rows.
  expect(column.indexOf(Math.min(...column))).toBeGreaterThan(belt + 20);
  // These 105 rows end above the chin at 110.
  expect(made.data.subarray(0, width * 105 * 3)).toEqual(data.subarray(0, width * 105 * 3));
});
