import { expect, it } from 'vitest';
import { hairEdge, withTails } from './loose-hair.ts';

it('tells the wall between curls from light and blue shine on the hair', () => {
  const side = 200;
  const [wall, hair, glint, shine] = [
    [150, 140, 210],
    [40, 32, 28],
    [200, 190, 180],
    [40, 40, 66],
  ] as const;
  const data = new Uint8ClampedArray(side * side * 3);
  const mask = new Float32Array(side * side);
  const spots = { gap: [60, 100, wall], glint: [90, 100, glint], shine: [60, 130, shine] } as const;
  for (let at = 0; at < side * side; at++) {
    const [x, y] = [at % side, Math.floor(at / side)];
    const isHair = x > 50 && x < 150 && y > 50;
    const spot = Object.values(spots).find(([left, top]) => Math.hypot(x - left, y - top) < 4);
    data.set(isHair ? (spot?.[2] ?? hair) : wall, at * 3);
    mask[at] = Number(isHair);
  }
  const { gaps } = hairEdge({ data, width: side, height: side }, mask, mask, 80);
  const gapAt = ([x, y]: readonly [number, number, unknown]) => gaps[y * side + x] as number;
  expect(gapAt(spots.gap)).toBeGreaterThan(0.9);
  expect(gapAt(spots.glint)).toBeLessThan(0.1);
  expect(gapAt(spots.shine)).toBeLessThan(0.1);
});

it('finds the rest of a ponytail before a plain wall, but no large thing behind a head', () => {
  const side = 200;
  const found = (tail: number) => {
    const data = new Uint8ClampedArray(side * side * 3).fill(220);
    const hair = new Float32Array(side * side);
    for (let at = 0; at < side * side; at++) {
      const [x, y] = [at % side, Math.floor(at / side)];
      const isHead = x > 60 && x < 120 && y > 30 && y < 90;
      if (isHead || (x > 60 && x < 60 + tail && y >= 90 && y < 90 + tail * 3)) data.fill(40, at * 3, at * 3 + 3);
      hair[at] = Number(isHead);
    }
    return withTails({ data, width: side, height: side }, hair, hair, 80)[100 * side + 65];
  };
  expect([found(15), found(36)]).toEqual([1, 0]);
});
