import { expect, it } from 'vitest';
import { sortedOut, withCalmSeams } from './whose-cloth.ts';

it('gives a white sleeve that was taken for the neighbour in black back to the white shirt, and no white line of theirs', async () => {
  const [width, height] = [320, 200];
  const isWhite = (x: number, y: number) => x < 180 || (x > 260 && y % 40 < 2);
  const data = new Uint8ClampedArray(width * height * 3).map((_, part) => {
    const at = Math.floor(part / 3);
    return isWhite(at % width, Math.floor(at / width)) ? 230 : 25;
  });
  const wornFrom = (from: number, to: number) =>
    new Float32Array(width * height).map((_, at) => (at % width >= from && at % width < to ? 1 : 0));
  const garments = [
    { worn: wornFrom(0, 140), tall: 60 },
    { worn: wornFrom(140, 320), tall: 60 },
  ];
  const [white, black] = await sortedOut({ data, width, height }, garments, wornFrom(0, 320));
  const ownersAt = (x: number) => [white, black].map((one) => Math.round(one?.worn[100 * width + x] ?? 0));
  expect([ownersAt(60), ownersAt(160), ownersAt(230), ownersAt(300)]).toEqual([
    [1, 0],
    [1, 0],
    [0, 1],
    [0, 1],
  ]);
});

it('lets garments meet in one line, whatever was taken for the neighbour beside it', () => {
  const [width, height] = [120, 80];
  const isLeft = (x: number, y: number) => x < (y % 12 < 3 ? 68 : 60);
  const worn = (left: boolean) =>
    new Float32Array(width * height).map((_, at) => Number(isLeft(at % width, Math.floor(at / width)) === left));
  const [left, right] = [
    { worn: worn(true), tall: 60 },
    { worn: worn(false), tall: 60 },
  ];
  withCalmSeams([left, right], { width, height, data: new Uint8ClampedArray() });
  const ends = Array.from({ length: 40 }, (_, row) =>
    left.worn.subarray((row + 20) * width, (row + 21) * width).reduce((sum, value) => sum + value, 0),
  );
  expect(Math.max(...ends) - Math.min(...ends)).toBeLessThan(4);
  expect(left.worn.every((value, at) => value + (right.worn[at] as number) === 1)).toBe(true);
});
