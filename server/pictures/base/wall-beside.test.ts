/*
 * Checks wallBeside on a painted head whose outline also takes in a slab of the wall: the slab has
 * to be found, and a lock of hair has to stay.
 */
import { expect, it } from 'vitest';
import type { Mask } from './photo.ts';
import { wallBeside } from './wall-beside.ts';

it('finds the wall beside hair, though another colour lies next to it, and leaves hair that the net only doubts', async () => {
  const [width, height] = [400, 400];
  const [turquoise, beige, brown, skin] = [
    [30, 180, 200],
    [190, 180, 160],
    [95, 55, 40],
    [220, 170, 150],
  ];
  const data = new Uint8ClampedArray(width * height * 3);
  const [outline, hair, person] = [0, 0, 0].map(() => new Float32Array(width * height)) as [Mask, Mask, Mask];
  for (let at = 0; at < width * height; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    const isFace = Math.hypot(x - 200, y - 220) < 55;
    const isHead = Math.hypot(x - 200, y - 200) < 120;
    const isSlab = !isHead && x > 80 && x < 130 && y > 80 && y < 140;
    // Slab and lock both get 0.2 from the net, so its doubt is the same for both and only their
    // colours tell them apart.
    const isDoubted = isHead && x > 290;
    data.set((isFace ? skin : isHead ? brown : isSlab || x > 200 ? beige : turquoise) as number[], at * 3);
    outline[at] = Number(isHead || isSlab);
    hair[at] = isFace ? 0 : isHead ? 0.95 : isSlab ? 0.4 : 0;
    person[at] = isDoubted || isSlab ? 0.2 : isHead ? 0.98 : 0.09;
  }
  // A face 110 pixels tall gives a scale of 1, so nothing is shrunk first.
  const face = { left: 150, right: 250, top: 165, bottom: 275, points: [], score: 1, roll: 0 };
  const found = await wallBeside({ data, width, height }, outline, hair, person, [face]);
  const [slab, lock] = [found?.[98 * width + 98] as number, found?.[200 * width + 306] as number];
  expect([slab > 0.8, lock < 0.05]).toEqual([true, true]);
});
