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

it('gives somebody back the dark hair that an outline misses before a dark wall', async () => {
  const wall = await sharp('tools/assets/photos/astronaut.webp').flatten({ background: '#140c0a' }).png().toBuffer();
  const photo = await readPhoto(wall);
  const faces = await findFaces(photo);
  const { left, right, top, bottom } = faces[0] ?? { left: 0, right: 0, top: 0, bottom: 0 };
  const { width, height } = photo;
  const isAbove = (at: number) => Math.floor(at / width) < top;
  const onlyFace = new Float32Array(width * height).map((_, at) => {
    const [u, v] = [(at % width) - (left + right) / 2, Math.floor(at / width) - (top + bottom) / 2];
    return Number(!isAbove(at) && Math.hypot(u / (right - left), v / (bottom - top)) < 0.5);
  });
  // Her hair is brown: here it is as dark as the wall.
  for (let at = 0; at < onlyFace.length; at++) if (isAbove(at)) photo.data.set([20, 12, 10], at * 3);
  const hair = Math.round(top - (bottom - top) * 0.1) * width + Math.round((left + right) / 2);
  expect(onlyFace[hair]).toBe(0);
  expect(closely(photo, onlyFace, faces)[hair]).toBeGreaterThan(0.9);
});
