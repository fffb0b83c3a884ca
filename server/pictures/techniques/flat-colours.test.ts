/*
 * Puts a strip of skin beside one flat colour and checks how rich `inFlatColours` leaves that
 * colour, far from the border between them.
 */
import { expect, it } from 'vitest';
import { inFlatColours } from './flat-colours.ts';

it.each([
  ['pale trousers become no bare skin', 'clothes', [212, 186, 164]],
  ['grey hair becomes no bald head', 'hair', [160, 150, 143]],
  ['a red dress gets no paler', 'clothes', [190, 40, 50]],
] as const)('%s', async (_, part, colour) => {
  const [width, height] = [240, 240];
  const count = width * height;
  const data = new Uint8ClampedArray(count * 3);
  // Cloth has no mask of its own here: it is what neither skin nor hair covers.
  const [skin, hair] = [new Float32Array(count), new Float32Array(count)];
  for (let at = 0; at < count; at++) {
    const isSkin = at % width < 80;
    data.set(isSkin ? [214, 160, 130] : colour, at * 3);
    skin[at] = Number(isSkin);
    hair[at] = Number(!isSkin && part === 'hair');
  }
  const mask = new Float32Array(count).fill(1);
  const { photo } = await inFlatColours({ photo: { width, height, data }, mask, faces: [], marks: { skin, hair } });
  // Red minus blue stands for richness: 48 for the trousers, which must fall below 38.4, and 140
  // for the dress, which must rise.
  const richAt = (from: ArrayLike<number>) => (from[0] as number) - (from[2] as number);
  const drawn = richAt(photo.data.subarray((120 * width + 180) * 3));
  if (colour[1] < 100) expect(drawn).toBeGreaterThan(richAt(colour));
  else expect(drawn).toBeLessThan(0.8 * richAt(colour));
});
