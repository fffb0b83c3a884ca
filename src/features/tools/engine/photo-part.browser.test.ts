import { expect, test } from 'vitest';
import { plainPicture } from '../../../../tests/picture';
import { files } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import { cutPart, layPart } from './photo-part';
import type { PartRule } from './tool';

const paint = async (path: string, color: string, width: number, height: number) => {
  await files.write(path, await plainPicture(width, height, color));
  return path;
};

/** How red a picture is at some places, from 0 to 1. */
async function rednessAt(path: string, ...places: readonly (readonly [x: number, y: number])[]): Promise<number[]> {
  const picture = await pictures.decode(path);
  const pixels = pictures.pixels(picture);
  return places.map(([x, y]) => Math.round(((pixels[4 * (y * picture.width + x)] ?? 0) / 255) * 10) / 10);
}

const ruleOf = (edge: 0 | 32, longest?: number): PartRule => ({
  of: () => undefined,
  quality: 90,
  edge,
  ...(longest && { longest }),
});

test('a part is cut out in whole pixels, and made smaller where it is too large to be sent', async () => {
  const photo = await paint('/cache/photo.png', 'red', 400, 300);
  const rect = { left: -20, top: 50.7, right: 200.9, bottom: 150.2 };
  const path = await cutPart(photo, { rect, rule: ruleOf(32, 100) }, '/cache/part.jpg');
  expect(await pictures.size(path)).toEqual({ width: 100, height: 50 });
});

test('what comes back melts into the photo, but not at its border, and changes nothing around it', async () => {
  const photo = await paint('/cache/blue.png', 'blue', 400, 300);
  const part = await paint('/cache/red.png', 'red', 50, 100);
  const rect = { left: 0, top: 50, right: 100, bottom: 250 };
  const places = [
    [50, 48],
    [102, 150],
    [50, 150],
    [1, 150],
    [95, 150],
    [50, 51],
  ] as const;
  expect(await layPart(part, photo, { rect, rule: ruleOf(32) }, '/cache/soft.jpg')).toEqual({
    width: 400,
    height: 300,
  });
  const [above, beside, middle, border, rim, edge] = await rednessAt('/cache/soft.jpg', ...places);
  expect([above, beside, middle, border]).toEqual([0, 0, 1, 1]);
  expect(rim).toBeCloseTo(0.5, 0);
  expect(edge).toBeLessThan(0.2);
  await layPart(part, photo, { rect, rule: ruleOf(0) }, '/cache/sharp.jpg');
  expect((await rednessAt('/cache/sharp.jpg', ...places)).slice(2)).toEqual([1, 1, 1, 1]);
});

test('around the part, every pixel of a photo stays as it was', async () => {
  const photo = 'assets/images/history_sample36.jpg';
  const face = await paint('/cache/face.png', 'red', 300, 300);
  const rect = { left: 192, top: 240, right: 528, bottom: 560 };
  await layPart(face, photo, { rect, rule: ruleOf(32) }, '/cache/laid.jpg');
  await pictures.writeJpeg(await pictures.decode(photo), '/cache/alone.jpg', 95);
  const [laid, alone] = await Promise.all(['/cache/laid.jpg', '/cache/alone.jpg'].map((path) => pictures.decode(path)));
  const [after, before] = [laid, alone].map((picture) => pictures.pixels(picture as ImageBitmap));
  let [inside, outside] = [0, 0];
  before?.forEach((value, index) => {
    if (value === after?.[index]) return;
    const [x, y] = [(index >> 2) % 840, Math.floor((index >> 2) / 840)];
    // The part is made of whole squares of a JPEG, whose colours reach one pixel further.
    const isInside = x >= 191 && x <= 528 && y >= 239 && y <= 560;
    if (isInside) inside++;
    else outside++;
  });
  expect(outside).toBe(0);
  expect(inside).toBeGreaterThan(100_000);
});
