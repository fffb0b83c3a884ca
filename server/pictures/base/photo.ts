import sharp, { type Sharp } from 'sharp';
import { linearOfByte } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';

/** Bytes as on the screen, three a pixel: red, green, blue. */
export interface Photo extends Size {
  data: Uint8ClampedArray;
}
/** One number from 0 to 1 for each pixel. */
export type Mask = Float32Array;
export interface Area extends Size {
  left: number;
  top: number;
}

const isBytes = (data: Uint8Array): data is Buffer => data.buffer instanceof ArrayBuffer;

async function taken(image: Sharp): Promise<Photo> {
  const whole = image.flatten({ background: '#fff' }).toColourspace('srgb').removeAlpha();
  const { data, info } = await whole.raw().toBuffer({ resolveWithObject: true });
  if (!isBytes(data) || info.channels !== 3) throw new Error(`Three colours expected, found ${info.channels}`);
  return {
    data: new Uint8ClampedArray(data.buffer, data.byteOffset, data.length),
    width: info.width,
    height: info.height,
  };
}

export const toSharp = ({ data, width, height }: Photo) => sharp(data, { raw: { width, height, channels: 3 } });

/** Reads a picture upright, at most `longest` pixels long; what is transparent becomes white. */
export function readPhoto(file: string | Buffer, longest = 1024): Promise<Photo> {
  // Phones write photos that stricter reading would refuse.
  const image = sharp(file, { failOn: 'error' }).rotate();
  return taken(image.resize(longest, longest, { fit: 'inside', withoutEnlargement: true }));
}

export const savePhoto = (photo: Photo, file: string) =>
  toSharp(photo).jpeg({ quality: 92, chromaSubsampling: '4:4:4' }).toFile(file);

/** With "cover" the edges are cut off where the form differs, else the photo is stretched. */
export const resize = (photo: Photo, width: number, height: number, fit: 'fill' | 'cover' = 'fill') =>
  taken(toSharp(photo).resize(Math.max(1, Math.round(width)), Math.max(1, Math.round(height)), { fit }));

/** Lays a piece back where it was cut out. */
export function laidInto(photo: Photo, piece: Photo, { left, top }: Area): Photo {
  const data = photo.data.slice();
  for (let y = 0; y < piece.height; y++) {
    const row = piece.data.subarray(y * piece.width * 3, (y + 1) * piece.width * 3);
    data.set(row, ((top + y) * photo.width + left) * 3);
  }
  return { ...photo, data };
}

export const crop = (photo: Photo, { left, top, width, height }: Area) =>
  taken(toSharp(photo).extract({ left, top, width, height }));

/** A loop: `Float32Array.from` with a function takes ten times as long. */
function times(from: ArrayLike<number>, to: Float32Array | Uint8ClampedArray, by: number) {
  for (let at = 0; at < from.length; at++) to[at] = (from[at] as number) * by;
  return to;
}

export async function resizeMask(mask: Mask, from: Size, width: number, height: number): Promise<Mask> {
  const bytes = times(mask, new Uint8ClampedArray(mask.length), 255);
  const image = sharp(bytes, { raw: { width: from.width, height: from.height, channels: 1 } });
  const resized = image.resize(width, height, { fit: 'fill', kernel: 'cubic' }).extractChannel(0);
  return times(await resized.raw().toBuffer(), new Float32Array(width * height), 1 / 255) as Mask;
}

/** Reads what was painted white on black. */
export async function readMask(file: string, { width, height }: Size): Promise<Mask> {
  const image = sharp(file).rotate().flatten({ background: '#000' }).resize(width, height, { fit: 'fill' });
  return times(
    await image.greyscale().extractChannel(0).raw().toBuffer(),
    new Float32Array(width * height),
    1 / 255,
  ) as Mask;
}

/** The inside of an SVG as a mask: what is drawn counts, whatever its colour. */
export async function drawnMask(content: string, { width, height }: Size): Promise<Mask> {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`;
  const bytes = await sharp(Buffer.from(svg)).ensureAlpha().extractChannel(3).raw().toBuffer();
  return times(bytes, new Float32Array(width * height), 1 / 255) as Mask;
}

/** For the art kit: linear light, with a mask as its coverage. */
export function toArt({ data, width, height }: Photo, mask?: Mask): Picture {
  const picture = new Picture(width, height);
  for (let at = 0; at < width * height; at++) {
    const cover = mask ? (mask[at] as number) : 1;
    for (let part = 0; part < 3; part++) {
      picture.data[at * 4 + part] = (linearOfByte[data[at * 3 + part] as number] as number) * cover;
    }
    picture.data[at * 4 + 3] = cover;
  }
  return picture;
}

export const fromArt = (picture: Picture): Promise<Photo> => taken(picture.toSharp());
