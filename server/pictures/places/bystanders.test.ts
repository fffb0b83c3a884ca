/*
 * Paints one large person and a small one at the left edge, whose clothes touch in the same
 * colour, and checks that only the small one is taken out of the faces and the mask.
 */
import { expect, it } from 'vitest';
import { withoutBystanders } from './bystanders.ts';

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
  // At the edge, a face must be taller than 0.7 * 45 = 31.5 to stay, and the second is only 16.
  const people = { photo: { data, width, height }, mask, faces: [face(105, 30, 45), face(8, 75, 16)] };
  const near = await withoutBystanders(people);
  expect(near.faces).toHaveLength(1);
  // Column 80 is 43 from the near face's middle at 123, within 45 * 1.8 = 81, so it's kept as
  // body; column 16 is 107 away.
  expect([near.mask[220 * width + 80], near.mask[100 * width + 16]]).toEqual([1, 0]);
});
