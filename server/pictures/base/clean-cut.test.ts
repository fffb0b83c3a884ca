import sharp from 'sharp';
import { expect, it } from 'vitest';
import { closely, ownColours } from './clean-cut.ts';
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

it('leaves no blue rim of a wall on an ear, and no light one on the dark hair beside a bald head', () => {
  const [width, height] = [200, 60];
  const rimOf = (inside: number[], rim: number[], wall: number[]) => {
    const photo = { width, height, data: new Uint8ClampedArray(width * height * 3) };
    for (let at = 0; at < width * height; at++)
      photo.data.set(at % width < 97 ? inside : at % width < 100 ? rim : wall, at * 3);
    const mask = new Float32Array(width * height).map((_, at) => Number(at % width < 100));
    return ownColours(photo, mask).data.subarray((30 * width + 98) * 3, (30 * width + 98) * 3 + 3);
  };
  const [red = 0, , blue = 0] = rimOf([220, 170, 140], [130, 130, 185], [40, 90, 230]);
  expect(blue).toBeLessThan(red);
  expect(Math.max(...rimOf([220, 170, 140], [60, 45, 40], [20, 20, 20]))).toBeLessThan(90);
});
