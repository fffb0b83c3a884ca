import { expect, it } from 'vitest';
import { fuller, type Limb } from './limbs.ts';

const arm: Limb = {
  ...{ x: 100, y: 60, dx: 0, dy: 100, long: 100, half: 20 },
  ...{ isUpper: true, shown: 1, slim: 1, outer: 1 },
};

it('makes an arm thicker at its muscles, and moves neither the elbow nor what is farther away', () => {
  const way = fuller([arm], 0.3);
  const movedAt = (x: number, y: number) => x - way(x, y)[0];
  expect(movedAt(120, 120)).toBeGreaterThan(3);
  expect(movedAt(80, 120)).toBeLessThan(-3);
  expect(movedAt(120, 175)).toBeCloseTo(0);
  expect(way(160, 120)).toEqual([160, 120]);
});
