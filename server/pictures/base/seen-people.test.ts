import sharp from 'sharp';
import { expect, it } from 'vitest';
import { findFaces } from './faces.ts';
import { readPhoto } from './photo.ts';
import { personIn, strangeIn } from './seen-people.ts';

it('knows what reaches in from the side as nobody, and a helmet under an arm as hers', async () => {
  const wall = await sharp('tools/assets/photos/astronaut.webp').flatten({ background: '#202430' }).png().toBuffer();
  const photo = await readPhoto(wall);
  const { width, height } = photo;
  /** All of her and her helmet, and a piece of the wall so wide. */
  const outlined = (wide: number) =>
    new Float32Array(width * height).map((_, at) => {
      const [x, y] = [at % width, Math.floor(at / width)];
      const isHers = Math.abs(x - width / 2) < width * 0.3 && y > height * 0.05;
      return Number(isHers || (x < wide && y > height * 0.1 && y < height * 0.3));
    });
  const seen = await personIn(photo, { x: width / 2, y: height / 2, width, height });
  const found = await strangeIn(photo, outlined(60), await findFaces(photo), outlined(60), seen);
  expect(found?.isTooMuch).toBe(false);
  expect(found?.strange[Math.floor(height * 0.2) * width + 20]).toBeGreaterThan(0.9);
  expect(found?.strange[460 * width + 350]).toBe(0);
});
