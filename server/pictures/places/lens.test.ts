import { expect, it } from 'vitest';
import { Picture } from '../../art/kit/picture.ts';
import { outOfFocus } from './lens.ts';

it.each([3, 9])('makes a disc of a lamp, as bright in its middle as near its edge: %i pixels', (radius) => {
  const [side, middle] = [64, 32];
  const night = Picture.paint({ width: side, height: side }, (x, y) =>
    Math.hypot(x - middle, y - middle) < 1.5 ? [6, 6, 6] : [0, 0, 0],
  );
  const { data } = outOfFocus(night, radius);
  const at = (x: number, y = middle) => data[(y * side + x) * 4] as number;
  const all = (of: Float32Array) => of.reduce((sum, light, index) => sum + (index % 4 ? 0 : light), 0);
  expect(all(data) / all(night.data)).toBeCloseTo(1, 1);
  expect(at(middle + Math.round(radius * 0.6)) / at(middle)).toBeGreaterThan(0.8);
  expect(at(middle + radius + 5)).toBe(0);
});
