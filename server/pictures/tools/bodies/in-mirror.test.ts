import { expect, test } from 'vitest';
import { agreedOn } from './in-mirror.ts';

const [width, height] = [200, 200];

test('a sleeve that only the mirror image shows is worn, a cushion that only the photo takes for clothes is not', () => {
  const data = new Uint8ClampedArray(width * height * 3);
  const [clothes, mirrored] = [new Float32Array(width * height), new Float32Array(width * height)];
  for (let at = 0; at < clothes.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    const [isShirt, isCushion] = [x > 40 && x < 140, x >= 140 && x < 180 && y > 120 && y < 170];
    data.set(isShirt ? [60, 90, 160] : isCushion ? [190, 60, 50] : [220, 220, 215], at * 3);
    const isMissed = x > 60 && x < 90 && y > 60 && y < 100;
    clothes[at] = Number((isShirt && !isMissed) || isCushion);
    mirrored[at] = Number(isShirt);
  }
  const { clothes: worn, none } = agreedOn({ width, height, data }, clothes, mirrored);
  const at = (mask: Float32Array, x: number, y: number) => mask[y * width + x];
  expect([at(worn, 75, 80), at(worn, 120, 80)]).toEqual([1, 1]);
  expect([at(worn, 160, 145), at(none, 160, 145)]).toEqual([0, 1]);
});
