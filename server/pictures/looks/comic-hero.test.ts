import { expect, test } from 'vitest';
import { freeSpot } from './comic-hero.ts';

const sheet = { w: 900, h: 1111 };

test.each([
  ['small, in the middle', { x: 450, y: 400, tall: 300 }, 0.15],
  ['low on the left', { x: 250, y: 800, tall: 330 }, 0.15],
  ['so large that it fills the picture', { x: 450, y: 600, tall: 620 }, 0.095],
])('the word leaves a face free that is %s', (_, face, share) => {
  const { size = 0, left = 0, top = 0 } = freeSpot(sheet, [face]) ?? {};
  expect(size).toBeCloseTo(sheet.w * share);
  const [middle, reach] = [{ x: left + size * 1.75, y: top + size * 0.23 }, size * 0.8];
  const isBeside = Math.abs(middle.x - face.x) > face.tall * 0.38 + size * 1.9;
  const isAboveOrBelow = Math.abs(middle.y - face.y) > face.tall * 0.5 + reach;
  expect(isBeside || isAboveOrBelow).toBe(true);
});
