import sharp from 'sharp';
import { expect, it } from 'vitest';
import { findFaces } from './faces.ts';
import { lookAtHeads, withHeads } from './heads.ts';
import { readPhoto } from './photo.ts';

it('gives somebody back the dark hair that an outline misses before a dark wall, and takes the wall away', async () => {
  const dark = sharp('tools/assets/photos/astronaut.webp').flatten({ background: '#2a2622' }).resize(360);
  const photo = await readPhoto(await dark.png().toBuffer());
  const { width, height, data } = photo;
  const faces = await findFaces(photo);
  const { left, right, top, bottom } = faces[0] ?? { left: 0, right: 0, top: 0, bottom: 0 };
  const [x, y, tall] = [(left + right) / 2, (top + bottom) / 2, bottom - top];
  // Her hair is blond: here it is nearly as dark as the wall.
  for (let at = 0; at < width * height; at++)
    if (Math.hypot((at % width) - x, Math.floor(at / width) - y) > tall * 0.55)
      for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) / 4;
  const placeAt = (u: number, v: number) => Math.round(v) * width + Math.round(u);
  const [hair, wall] = [placeAt(x, top - tall * 0.15), placeAt(x + tall * 0.55, top + tall * 0.85)];
  const outline = new Float32Array(width * height).map((_, at) => {
    const far = Math.hypot(((at % width) - x) / (right - left), (Math.floor(at / width) - y) / tall);
    return Number(far < 0.5 || Math.abs(at - wall) < 6);
  });
  const whole = await withHeads(photo, outline, outline, faces, await lookAtHeads(photo, faces));
  expect([outline[hair], outline[wall]]).toEqual([0, 1]);
  expect(whole[hair]).toBeGreaterThan(0.9);
  expect(whole[wall]).toBeLessThan(0.1);
});
