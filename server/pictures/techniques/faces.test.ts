import sharp from 'sharp';
import { expect, it } from 'vitest';
import { type Face, findFaces, type Point } from '../base/faces.ts';
import { calmSkin } from '../base/freckles.ts';
import { type Photo, readPhoto } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { beardsOf } from './beard.ts';

const photo = await readPhoto(await sharp('tools/assets/photos/astronaut.webp').flatten().png().toBuffer(), 1024);
const faces = await findFaces(photo);
const [face] = faces as [Face];
const at = (point: number) => (face.points[point] as Point).slice(0, 2).map(Math.round) as [number, number];
const lightAt = ({ data, width }: Photo, [x, y]: [number, number]) => lightness(data, (y * width + x) * 3);

const painted = async (shapes: string) => {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${photo.width}" height="${photo.height}">${shapes}</svg>`;
  const picture = sharp(Buffer.from(photo.data), { raw: { width: photo.width, height: photo.height, channels: 3 } });
  return readPhoto(
    await picture
      .composite([{ input: Buffer.from(svg) }])
      .png()
      .toBuffer(),
    1024,
  );
};

it('takes freckles off a face, and leaves lines such as the rim of glasses', async () => {
  const [[x, y], [u, v]] = [at(50), at(280)];
  const freckled = await painted(
    `<g fill="#8a5a40"><circle cx="${x + 0.5}" cy="${y + 0.5}" r="1.3"/><rect x="${u - 8}" y="${v - 1}" width="16" height="2"/></g>`,
  );
  const calm = await calmSkin(freckled, faces);
  const [own, dark] = [lightAt(photo, [x, y]), lightAt(freckled, [x, y])];
  expect(dark).toBeLessThan(own - 40);
  expect(lightAt(calm, [x, y])).toBeGreaterThan(dark + 0.6 * (own - dark));
  expect(lightAt(calm, [u, v])).toBe(lightAt(freckled, [u, v]));
});

it('knows a beard, and where the lips are in it', async () => {
  const mask = new Float32Array(photo.width * photo.height).fill(1);
  const ring = [234, 58, 136, 152, 365, 288, 454, 425, 164, 205].map((point) => at(point).join()).join(' ');
  const lips = [61, 40, 0, 270, 291, 405, 17, 181].map((point) => at(point).join()).join(' ');
  const bearded = await painted(
    `<mask id="m"><rect width="100%" height="100%" fill="#fff"/><polygon points="${lips}"/></mask><polygon points="${ring}" fill="#3a2418" mask="url(#m)"/>`,
  );
  const shares = async (one: Photo) => {
    const beard = await beardsOf({ photo: one, mask, faces }, one);
    return [200, 15].map((point) => {
      const [x, y] = at(point);
      return Math.round(beard[y * one.width + x] as number);
    });
  };
  expect(await shares(bearded)).toEqual([1, 0]);
  expect(await shares(photo)).toEqual([0, 0]);
});
