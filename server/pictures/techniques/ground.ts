import sharp from 'sharp';
import type { Size } from '../../art/kit/picture.ts';
import { type Mask, type Photo, readPhoto } from '../base/photo.ts';

/** A drawing's own measure: its area is always a million, whatever its form and size. */
export interface Sheet {
  w: number;
  h: number;
}

function svgOf({ width, height }: Size, draw: (sheet: Sheet) => string): Buffer {
  const unit = Math.sqrt(width * height) / 1000;
  const [w, h] = [width / unit, height / unit];
  return Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${w} ${h}">${draw({ w, h })}</svg>`,
  );
}

/** Draws a ground for people, from the inside of an SVG. */
export const ground = (size: Size, draw: (sheet: Sheet) => string): Promise<Photo> =>
  readPhoto(svgOf(size, draw), Math.max(size.width, size.height));

/** A drawing to be laid over a picture: its colours, and where it covers. */
export async function drawnOver(size: Size, draw: (sheet: Sheet) => string): Promise<{ photo: Photo; mask: Mask }> {
  const { data, info } = await sharp(svgOf(size, draw)).ensureAlpha().raw().toBuffer({ resolveWithObject: true });
  const { width, height } = info;
  const photo = { width, height, data: new Uint8ClampedArray(width * height * 3) };
  const mask = new Float32Array(width * height);
  for (let at = 0; at < mask.length; at++) {
    photo.data.set(data.subarray(at * 4, at * 4 + 3), at * 3);
    mask[at] = (data[at * 4 + 3] as number) / 255;
  }
  return { photo, mask };
}
