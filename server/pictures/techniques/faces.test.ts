/*
 * Paints marks onto a real portrait, at points of the face mesh found in it, and measures how
 * light the same pixels are before and after a technique. The photo and its face are loaded once
 * and shared by the tests, so marks go onto a copy. Each test compares pictures by the same
 * coordinates, which therefore have to keep their size.
 */
import sharp from 'sharp';
import { expect, it } from 'vitest';
import { type Face, findFaces, type Point } from '../base/faces.ts';
import { calmSkin } from '../base/freckles.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Photo, readPhoto } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { inFlatColours } from './flat-colours.ts';

const photo = await readPhoto(await sharp('tools/assets/photos/astronaut.webp').flatten().png().toBuffer(), 1024);
const faces = await findFaces(photo);
const [face] = faces as [Face];
/**
 * Points are rounded to whole pixels, since `lightAt` turns them into an index.
 */
const at = (point: number) => (face.points[point] as Point).slice(0, 2).map(Math.round) as [number, number];
const lightAt = ({ data, width }: Photo, [x, y]: [number, number]) => lightness(data, (y * width + x) * 3);

const painted = async (shapes: string) => {
  // As large as the photo, so that mesh points serve as SVG coordinates without scaling.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${photo.width}" height="${photo.height}">${shapes}</svg>`;
  // `Buffer.from` copies the pixels, and the shared photo stays as it was for the next test.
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
  // At least 60% of the lost light has to return: from 120 on skin of 180, to more than 156. The
  // bar, longer than any freckle here, has to keep its exact value.
  expect(lightAt(calm, [x, y])).toBeGreaterThan(dark + 0.6 * (own - dark));
  expect(lightAt(calm, [u, v])).toBe(lightAt(freckled, [u, v]));
});

it('draws the shade on a cheek softer than it is, and eyes as dark as they are', async () => {
  const [[x, y], wide] = [at(50), face.right - face.left];
  const shaded = await painted(
    `<radialGradient id="a"><stop offset=".2" stop-opacity=".45"/><stop offset="1" stop-opacity="0"/></radialGradient>
    <circle cx="${x}" cy="${y}" r="${wide * 0.2}" fill="url(#a)"/>`,
  );
  const skin = await drawnMask(`<polygon points="${polygon(face, rings.oval)}"/>`, photo);
  // Marks made by hand: the oval of the face is all skin, and there is no hair.
  const marks = { skin, hair: new Float32Array(skin.length) };
  const drawn = (await inFlatColours({ photo: shaded, mask: skin, faces: [face], marks })).photo;
  /** The most that light changes from one pixel to the next but one. */
  const hardest = (picture: Photo) =>
    Math.max(
      ...Array.from({ length: Math.round(wide * 0.3) }, (_, far) => {
        // Walks down through the middle of the stain, from 0.15 of the face's width above it to as
        // much below. That stays within its radius of 0.2, so the fading edge is measured and not
        // the rest of the face.
        const v = y - Math.round(wide * 0.15) + far;
        return Math.abs(lightAt(picture, [x, v + 2]) - lightAt(picture, [x, v]));
      }),
    );
  expect(hardest(drawn)).toBeLessThan(0.75 * hardest(shaded));
  expect(lightAt(drawn, [x, y])).toBeGreaterThan(lightAt(shaded, [x, y]) + 20);
  // Halfway between two opposite points of an eye's lids.
  const [u, v] = [(at(159)[0] + at(145)[0]) / 2, (at(159)[1] + at(145)[1]) / 2].map(Math.round) as [number, number];
  expect(lightAt(drawn, [u, v])).toBeLessThan(0.6 * lightAt(drawn, at(280)));
});
