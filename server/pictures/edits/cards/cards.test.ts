/*
 * Checks that each preset prompt finds a card, and that `placed` ends people at a panel's edge
 * where the photo cuts them off. Masks are computed from coordinates over a blank photo, so only
 * outlines and face boxes matter.
 */
import { expect, it } from 'vitest';
import { presets } from '../../../../src/features/tools/chat-edit/presets.ts';
import type { Face } from '../../base/faces.ts';
import { cutSides } from '../../places/frame.ts';
import { cardFor } from './cards.ts';
import { placed } from './placed.ts';

it.each(presets)('has a maker for the card "$label"', ({ prompt }) => expect(cardFor(prompt)).toBeDefined());

/**
 * Three values per pixel, while a mask has one: hence 30,000 here and 10,000 below.
 */
const photo = { width: 100, height: 100, data: new Uint8ClampedArray(30_000) };
const face = { left: 40, right: 60, top: 35, bottom: 60, points: [] } as unknown as Face;

it.each([
  ['both arms', [0, 20, 100, 100]],
  ['a raised arm', [30, 20, 100, 100]],
  ['a hat and a shoulder', [0, 0, 70, 100]],
] as const)('%s that a photo cuts off end at the edge of every panel', async (_, [left, top, right, bottom]) => {
  // `right` and `bottom` are exclusive: 100 fills column or row 99, the last.
  const mask = new Float32Array(10_000).map((_, at) => {
    const [x, y] = [at % 100, Math.floor(at / 100)];
    return Number(x >= left && x < right && y >= top && y < bottom);
  });
  // Only cut sides are kept, so a panel may cut further ones without failing.
  const cut = Object.entries(cutSides(mask, photo)).filter(([, isCut]) => isCut);
  for (const size of [
    { width: 160, height: 80 },
    { width: 60, height: 120 },
  ]) {
    const people = await placed({ photo, mask, faces: [face] }, size, { tall: 0.2, x: 0.5, y: 0.5 });
    expect(cutSides(people.mask, size)).toMatchObject(Object.fromEntries(cut));
  }
});

it('ends a picture of friends at a table above the first of them whom it hides', async () => {
  const friends = [20, 65].map(
    (left) => ({ left, right: left + 15, top: 30, bottom: 50, points: [] }) as unknown as Face,
  );
  // The left friend ends at row 71, the right one at 89: a panel reaching lower than 71 would show
  // the left one floating.
  const mask = new Float32Array(10_000).map((_, at) => {
    const [x, y] = [at % 100, Math.floor(at / 100)];
    return Number(x > 5 && x < 95 && y > 25 && y < (x < 50 ? 72 : 90));
  });
  const size = { width: 120, height: 90 };
  const people = await placed({ photo, mask, faces: friends }, size, { tall: 0.2, x: 0.5, y: 0.5 });
  // The third row from the bottom, row 87 of 90.
  const last = people.mask.subarray(size.width * (size.height - 3), size.width * (size.height - 2));
  for (const { left, right } of people.faces) expect(last[Math.round((left + right) / 2)]).toBeGreaterThan(0.9);
});
