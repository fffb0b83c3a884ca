import { expect, test } from 'vitest';
import { pictures } from '../platform/pictures';
import { blurredPicture } from './blurred-picture';

async function halves(width: number, height: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  context.fillStyle = 'white';
  context.fillRect(0, 0, width / 2, height);
  context.fillStyle = 'red';
  context.fillRect(width / 2, 0, width / 2, height);
  return canvas.convertToBlob({ type: 'image/png' });
}

test.each([
  [1000, 500, 200, 100],
  [500, 1000, 100, 200],
  [3000, 2000, 360, 240],
  [60, 40, 48, 32],
])('a picture of %i x %i becomes %i x %i', async (width, height, smallWidth, smallHeight) => {
  const small = await blurredPicture(await halves(width, height), { scale: 0.2, strength: 5, gray: 255 });
  expect([small.width, small.height]).toEqual([smallWidth, smallHeight]);
});

test('colours run into each other, get darker and stay full at the edges', async () => {
  const small = await blurredPicture(await halves(1000, 500), { scale: 0.2, strength: 10, gray: 128 });
  const pixels = pictures.pixels(small);
  const pixel = (x: number, y: number) => [...pixels.slice((y * 200 + x) * 4, (y * 200 + x) * 4 + 4)];
  expect(pixel(0, 0)).toEqual([128, 128, 128, 255]);
  expect(pixel(199, 99)).toEqual([128, 0, 0, 255]);
  const [, green] = pixel(100, 50);
  expect(green).toBeGreaterThan(40);
  expect(green).toBeLessThan(90);
});
