import type { Size } from '../../art/kit/picture.ts';
import { placedFace } from '../base/faces.ts';
import { crop, type Photo, resize } from '../base/photo.ts';
import type { People } from './frame.ts';

/** Where a piece of a side begins: around what has to be seen, if there is something, else in the middle. */
const begin = (whole: number, piece: number, seen: number | undefined) =>
  Math.round(Math.min(whole - piece, Math.max(0, (seen ?? whole / 2) - piece / 2)));

/** A whole photo in another size; what doesn't fit is cut off away from the faces. */
export async function covered({ photo, mask, faces }: People, { width, height }: Size): Promise<People> {
  const scale = Math.max(width / photo.width, height / photo.height);
  const large = { width: Math.round(photo.width * scale), height: Math.round(photo.height * scale) };
  const middle = (from: 'left' | 'top', to: 'right' | 'bottom') =>
    faces.length ? (faces.reduce((sum, face) => sum + face[from] + face[to], 0) / 2 / faces.length) * scale : undefined;
  const [left, top] = [
    begin(large.width, width, middle('left', 'right')),
    begin(large.height, height, middle('top', 'bottom')),
  ];
  const area = { left, top, width, height };
  const bytes: Photo = { ...photo, data: new Uint8ClampedArray(photo.data.length) };
  for (let at = 0; at < mask.length; at++) bytes.data.fill((mask[at] as number) * 255, at * 3, at * 3 + 3);
  const [seen, outline] = (await Promise.all(
    [photo, bytes].map(async (one) => crop(await resize(one, large.width, large.height), area)),
  )) as [Photo, Photo];
  return {
    photo: seen,
    mask: new Float32Array(width * height).map((_, at) => (outline.data[at * 3] as number) / 255),
    faces: faces.map((face) => placedFace(face, scale, -left, -top)),
  };
}
