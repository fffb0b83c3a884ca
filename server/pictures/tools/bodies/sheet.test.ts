import { expect, it } from 'vitest';
import { stretched } from './sheet.ts';

const [width, height] = [200, 12];
/** A red body, and a green one that touches it, before a grey wall. */
const colourOf = (x: number) => (x < 70 || x >= 150 ? [90, 90, 90] : x < 110 ? [220, 20, 20] : [20, 220, 20]);
const photo = {
  ...{ width, height },
  data: Uint8ClampedArray.from({ length: width * height * 3 }, (_, at) => {
    return colourOf(Math.floor(at / 3) % width)[at % 3] as number;
  }),
};

it.each([
  ['narrower', -0.25],
  ['broader', 0.25],
])('makes somebody %s, whose neighbour gives way without a gap', (_, by) => {
  const wider = Float32Array.from({ length: width * height }, (_, at) =>
    at % width >= 70 && at % width < 110 ? by : 0,
  );
  const { data } = stretched(photo, wider, new Float32Array(width * height).fill(120), () => [0, 0]);
  const row = Array.from({ length: width }, (_, x) => {
    const [red, green] = [data[(6 * width + x) * 3] as number, data[(6 * width + x) * 3 + 1] as number];
    return red - green > 90 ? 'r' : green - red > 90 ? 'g' : '.';
  }).join('');
  expect(row).toMatch(/^\.+r+\.?g+\.+$/);
  const [red, green] = ['r', 'g'].map((one) => row.split(one).length - 1) as [number, number];
  expect(Math.abs(red - 40 * (1 + by))).toBeLessThan(5);
  expect(Math.abs(green - 40)).toBeLessThan(7);
  expect([...data.slice(0, 3)]).toEqual(colourOf(0));
});

it('leaves a head its form beside somebody who gets broader', () => {
  const high = 60;
  const isHead = (x: number, y: number) => Math.hypot(x - 125, y - 30) < 14;
  const place = {
    ...{ width, height: high },
    data: Uint8ClampedArray.from({ length: width * high * 3 }, (_, at) => {
      const pixel = Math.floor(at / 3);
      return isHead(pixel % width, Math.floor(pixel / width)) ? 220 : 40;
    }),
  };
  // Its neighbour's shoulder was taken to reach behind it.
  const wider = Float32Array.from({ length: width * high }, (_, at) => (at % width > 50 && at % width < 140 ? 0.4 : 0));
  const loose = new Float32Array(width * high).fill(200);
  const head = { x: 125, y: 30, wide: 16, high: 16, size: 1 };
  const { data } = stretched(place, wider, loose, () => [0, 0], [head]);
  const lit = [...data.keys()].filter((at) => at % 3 === 0 && (data[at] as number) > 130).map((at) => at / 3);
  const [across, down] = [lit.map((at) => at % width), lit.map((at) => Math.floor(at / width))];
  const sizeOf = (places: number[]) => Math.max(...places) - Math.min(...places);
  expect(Math.abs(sizeOf(across) - sizeOf(down))).toBeLessThan(3);
});
