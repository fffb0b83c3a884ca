/*
 * Draws a block of hair with three bars in it and reads the middle of each after opening. Only the
 * first has both the colour of the place and a doubt of the net, so only that one may go.
 */
import { expect, it } from 'vitest';
import type { Face } from './faces.ts';
import { withOpenHair } from './open-hair.ts';
import { drawnMask, type Mask } from './photo.ts';

const size = { width: 240, height: 240 };
const face: Face = { left: 85, right: 155, top: 80, bottom: 180, points: [], score: 1, roll: 0 };

it('opens hair where the place shows between locks, but neither where light nor where shade lies on it', async () => {
  const [hair, gap, shine, shade] = (await Promise.all(
    [
      '<rect x="50" y="40" width="140" height="200"/>',
      '<rect x="70" y="60" width="10" height="30"/>',
      '<rect x="70" y="110" width="10" height="30"/>',
      '<rect x="70" y="160" width="10" height="30"/>',
    ].map((shape) => drawnMask(shape, size)),
  )) as [Mask, Mask, Mask, Mask];
  const colours = [...hair].flatMap((value, at) => {
    if (!value || gap[at] || shine[at]) return [150, 140, 230];
    return shade[at] ? [30, 18, 12] : [110, 70, 45];
  });
  // Shade is doubted as much as the gap, so its dark colour has to keep it. Shine has the colour
  // of the place, but at full certainty its doubt is 0.
  const person = hair.map((value, at) => (gap[at] || shade[at] ? 0.8 : value));
  const photo = { ...size, data: new Uint8ClampedArray(colours) };
  const open = withOpenHair(photo, hair, { person, hair }, hair, [face]);
  expect([75, 125, 175].map((y) => Math.round(open[y * size.width + 75] as number))).toEqual([0, 1, 1]);
});
