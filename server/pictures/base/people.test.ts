import sharp from 'sharp';
import { expect, it } from 'vitest';
import { findFaces } from './faces.ts';
import { outlinePeople } from './people.ts';
import { crop, readPhoto, toSharp } from './photo.ts';

it('keeps hair that reaches the edge of a photo taken from close by', async () => {
  const astronaut = await readPhoto('tools/assets/photos/astronaut.webp');
  const close = await crop(astronaut, { left: 169, top: 61, width: 112, height: 125 });
  const outline = await outlinePeople(close, await findFaces(close));
  const corner = outline?.filter((_, at) => at % 112 >= 100 && at < 112 * 12) ?? [];
  expect(Math.min(...corner)).toBeGreaterThan(0.8);
});

it('knows nobody rather than leaving out a face that it has found', async () => {
  const astronaut = await readPhoto('tools/assets/photos/astronaut.webp');
  const close = toSharp(await crop(astronaut, { left: 169, top: 61, width: 112, height: 125 }));
  const dim = await readPhoto(await close.linear(0.3, 90).modulate({ brightness: 0.25 }).png().toBuffer());
  const faces = await findFaces(dim);
  expect(faces).toHaveLength(1);
  expect(await outlinePeople(dim, faces)).toBeUndefined();
});

it('leaves people what they hold', async () => {
  const wall = await sharp('tools/assets/photos/astronaut.webp').flatten({ background: '#202430' }).png().toBuffer();
  const photo = await readPhoto(wall);
  const outline = await outlinePeople(photo, await findFaces(photo));
  // All over the helmet, which is as dark as the wall.
  const seen = [300, 350, 400, 450].map((x) => outline?.[460 * photo.width + x] ?? 0);
  expect(Math.min(...seen)).toBeGreaterThan(0.9);
});
