import { expect, it } from 'vitest';
import { withoutBlackLumps, withoutBystanders } from './bystanders.ts';

it('leaves a passer-by behind, but none of the trousers in the same colour', async () => {
  const [width, height] = [240, 240];
  const isBehind = (x: number, y: number) => x < 60 && y > 70;
  const isTrousers = (x: number, y: number) => x >= 50 && x < 190 && y > 170;
  const isJacket = (x: number, y: number) => x >= 60 && x < 190 && y > 20 && y <= 170;
  const data = new Uint8ClampedArray(width * height * 3).fill(240);
  const mask = new Float32Array(width * height).map((_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    if (isBehind(x, y) || isTrousers(x, y)) data.set([20, 30, 70], at * 3);
    else if (isJacket(x, y)) data.set([230, 180, 20], at * 3);
    return Number(isBehind(x, y) || isTrousers(x, y) || isJacket(x, y));
  });
  const face = (left: number, top: number, tall: number) => {
    return { left, top, right: left + tall * 0.8, bottom: top + tall, points: [], score: 1, roll: 0 };
  };
  const people = { photo: { data, width, height }, mask, faces: [face(105, 30, 45), face(8, 75, 16)] };
  const near = await withoutBystanders(people);
  expect(near.faces).toHaveLength(1);
  expect([near.mask[220 * width + 80], near.mask[100 * width + 16]]).toEqual([1, 0]);
});

it('leaves the night above a shoulder behind, but neither black hair nor a black dress', () => {
  const [width, height] = [240, 240];
  const isFace = (x: number, y: number) => Math.hypot(x - 120, y - 80) < 22;
  const isHair = (x: number, y: number) => Math.hypot(x - 120, y - 75) < 36;
  const isLump = (x: number, y: number) => x > 40 && x < 86 && y > 60 && y < 104;
  const isDress = (x: number, y: number) => x > 60 && x < 180 && y > 112;
  const data = new Uint8ClampedArray(width * height * 3).fill(8);
  const seen = new Float32Array(width * height);
  const locks = seen.map((_, at) => Number(isHair(at % width, Math.floor(at / width))));
  const mask = seen.map((_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    if (isFace(x, y)) data.fill(190, at * 3, at * 3 + 3);
    seen[at] = Number(isFace(x, y));
    return Number(isHair(x, y) || isLump(x, y) || isDress(x, y));
  });
  const face = { left: 102, top: 55, right: 138, bottom: 105, points: [], score: 1, roll: 0 };
  const { mask: left } = withoutBlackLumps({ photo: { data, width, height }, mask, faces: [face] }, seen, locks);
  const at = (x: number, y: number) => left[y * width + x];
  expect([at(60, 80), at(120, 45), at(120, 180)]).toEqual([0, 1, 1]);
});

it('keeps a black shirt before the night that rises beside a chin', () => {
  const [width, height] = [200, 200];
  const isFace = (x: number, y: number) => Math.hypot((x - 100) / 45, (y - 100) / 60) < 1;
  const isShirt = (x: number, y: number) => y > 130 + Math.abs(x - 100) * 0.2;
  const data = new Uint8ClampedArray(width * height * 3).fill(8);
  const seen = new Float32Array(width * height);
  const mask = seen.map((_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    if (isFace(x, y)) data.fill(190, at * 3, at * 3 + 3);
    seen[at] = Number(isFace(x, y));
    return Number(isFace(x, y) || isShirt(x, y));
  });
  const face = { left: 55, top: 40, right: 145, bottom: 160, points: [], score: 1, roll: 0 };
  const people = { photo: { data, width, height }, mask, faces: [face] };
  expect(withoutBlackLumps(people, seen, seen.slice().fill(0)).mask[155 * width + 10]).toBe(1);
});
