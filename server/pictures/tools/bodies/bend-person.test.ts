import { expect, it } from 'vitest';
import type { Photo } from '../../base/photo.ts';
import { bendPerson } from './bend-person.ts';

it('makes somebody wider, and leaves the door frame behind them and the face beside them as they are', () => {
  const [width, height] = [400, 400];
  const data = new Uint8ClampedArray(width * height * 3).fill(200);
  const [outline, others] = [new Float32Array(width * height), new Float32Array(width * height)];
  const fill = (left: number, right: number, top: number, colour: number, mask?: Float32Array) => {
    for (let y = top; y < height; y++)
      for (let x = left; x < right; x++) {
        data.fill(colour, (y * width + x) * 3, (y * width + x) * 3 + 3);
        if (mask) mask[y * width + x] = 1;
      }
  };
  fill(110, 116, 0, 30);
  fill(160, 240, 120, 90, outline);
  fill(290, 350, 120, 140, others);
  const photo: Photo = { width, height, data };
  const made = bendPerson({ photo, outline, others, middle: () => 200 }, (x, y) => [200 + (x - 200) / 1.25, y]);
  const row = (at: Photo, left: number, right: number) =>
    [...at.data.subarray((250 * width + left) * 3, (250 * width + right) * 3)].filter((_, part) => part % 3 === 0);
  const wideOf = (at: Photo) => row(at, 130, 280).filter((value) => value < 110).length;
  expect(wideOf(made)).toBeGreaterThan(wideOf(photo) + 10);
  for (const [left, right] of [
    [105, 121],
    [300, 350],
  ] as const)
    for (const [at, value] of row(made, left, right).entries())
      expect(Math.abs(value - (row(photo, left, right)[at] as number)), `${left + at}`).toBeLessThan(12);
});

it('makes somebody whom the photo cuts off wider down to its lower edge', () => {
  const [width, height] = [300, 400];
  const isThere = (at: number) => at % width > 110 && at % width < 190 && at > 100 * width;
  const outline = new Float32Array(width * height).map((_, at) => (isThere(at) ? 1 : 0));
  const data = new Uint8ClampedArray(width * height * 3).map((_, part) => (isThere(Math.floor(part / 3)) ? 60 : 200));
  const made = bendPerson({ photo: { width, height, data }, outline, middle: () => 150 }, (x, y) => [
    150 + (x - 150) / 1.4,
    y,
  ]);
  const wideIn = (y: number) =>
    Array.from({ length: width }, (_, x) => made.data[(y * width + x) * 3] as number).filter((value) => value < 130)
      .length;
  expect(wideIn(200)).toBeGreaterThan(100);
  expect(wideIn(height - 1)).toBeGreaterThan(100);
});

it('bites nothing off an arm before a plain wall where its outline has a gap', () => {
  const [width, height] = [300, 400];
  const isThere = (at: number) => at % width > 110 && at % width < 190 && at > 100 * width;
  const isGap = (at: number) => at % width > 170 && at > 200 * width && at < 240 * width;
  const outline = new Float32Array(width * height).map((_, at) => (isThere(at) && !isGap(at) ? 1 : 0));
  const data = new Uint8ClampedArray(width * height * 3).map((_, part) => (isThere(Math.floor(part / 3)) ? 60 : 200));
  const made = bendPerson({ photo: { width, height, data }, outline, middle: () => 150 }, (x, y) => [
    150 + (x - 150) / 0.8,
    y,
  ]);
  const row = Array.from({ length: width }, (_, x) => (made.data[(220 * width + x) * 3] as number) < 130);
  const [first, last] = [row.indexOf(true), row.lastIndexOf(true)];
  expect(last - first).toBeLessThan(72);
  expect(row.slice(first, last)).not.toContain(false);
});
