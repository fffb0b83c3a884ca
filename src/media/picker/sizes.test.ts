import { expect, test } from 'vitest';
import { fitToSide, fitToSteps, restorationSide } from './sizes';

const sizeOf = (text: string) => {
  const [width = 0, height = 0] = text.split('x').map(Number);
  return { width, height };
};
const textOf = (size?: { width: number; height: number }) => size && `${size.width}x${size.height}`;

test.each([
  ['4000x3000', undefined],
  ['4000x3001', '4000x3000'],
  ['1170x2532', '1168x2528'],
])('a photo of %s loses only the pixels that are too many', (picture, expected) => {
  expect(textOf(fitToSteps(sizeOf(picture))?.size)).toBe(expected);
});

test.each([
  ['900x600', 960, '960x640'],
  ['3000x2000', 2048, '2048x1360'],
  ['1500x1000', 1496, '1496x992'],
  ['960x720', 960, undefined],
])('an old photo of %s gets the side %d', (picture, side, expected) => {
  const size = sizeOf(picture);
  expect(restorationSide(size)).toBe(side);
  expect(textOf(fitToSide(size, side)?.size)).toBe(expected);
});

test.each([
  ['1280x960', undefined],
  ['1280x962', '1280x960'],
  ['1077x1077', '1280x1280'],
  ['500x1000', '640x1280'],
])('a photo of %s is scaled to 1280 and cut from its middle', (picture, expected) => {
  const size = sizeOf(picture);
  const fitting = fitToSide(size, 1280);
  expect(textOf(fitting?.size)).toBe(expected);
  if (!fitting) return;
  const { left, top, right, bottom } = fitting.source;
  expect([left + right, top + bottom]).toEqual([size.width, size.height]);
  expect((right - left) / (bottom - top)).toBeCloseTo(fitting.size.width / fitting.size.height);
});
