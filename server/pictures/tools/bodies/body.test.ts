import { expect, it } from 'vitest';
import { type Body, isTouched } from './body.ts';

it.each([
  ['a shoulder against theirs', 60, 0, true],
  ['a place beside them', 75, 0, false],
  ['only shoes that touch theirs', 60, 90, false],
])('sees whether others hold somebody: %s', (_, left, top, expected) => {
  const [width, height] = [100, 100];
  const within = (from: number, to: number, above: number) =>
    new Float32Array(width * height).map((_, at) =>
      at % width >= from && at % width < to && at >= above * width ? 1 : 0,
    );
  const photo = { width, height, data: new Uint8ClampedArray() };
  const body = { photo, outline: within(30, 60, 0), others: within(left, 95, top), shoulders: 20, hips: 80, tall: 20 };
  expect(isTouched(body as unknown as Body)).toBe(expected);
});
