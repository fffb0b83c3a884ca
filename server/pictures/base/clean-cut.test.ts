import sharp from 'sharp';
import { expect, it } from 'vitest';
import { closely } from './clean-cut.ts';
import { findFaces } from './faces.ts';
import { outlinePeople } from './people.ts';
import { readPhoto } from './photo.ts';

it('makes no hole in a forehead on which the sun has the colour of the wall', async () => {
  const wall = await sharp('tools/assets/photos/astronaut.webp').flatten({ background: '#c87b46' }).png().toBuffer();
  const photo = await readPhoto(wall);
  const faces = await findFaces(photo);
  const outline = await outlinePeople(photo, faces);
  const { left, right, top, bottom } = faces[0] ?? { left: 0, right: 0, top: 0, bottom: 0 };
  const [x, tall] = [Math.round((left + right) / 2), bottom - top];
  const hairline = Math.round(top - tall * 0.05);
  for (let y = Math.round(hairline - tall * 0.04); y < hairline + tall * 0.15; y++)
    for (let u = x - 6; u < x + 6; u++) photo.data.set([250, 154, 88], (y * photo.width + u) * 3);
  const mask = outline && closely(photo, outline, faces);
  expect(mask?.[hairline * photo.width + x]).toBeGreaterThan(0.95);
});
