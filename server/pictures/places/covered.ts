import type { Size } from '../../art/kit/picture.ts';
import { placedFace } from '../base/faces.ts';
import { crop, type Mask, resize, resizeMask } from '../base/photo.ts';
import { eachMark, type People } from './frame.ts';

/** Where a piece of a side begins: around what has to be seen, if there is something, else in the middle. */
const begin = (whole: number, piece: number, seen: number | undefined) =>
  Math.round(Math.min(whole - piece, Math.max(0, (seen ?? whole / 2) - piece / 2)));

/** A whole photo in another size; what doesn't fit is cut off away from the faces. */
export async function covered({ photo, mask, faces, marks }: People, { width, height }: Size): Promise<People> {
  const scale = Math.max(width / photo.width, height / photo.height);
  const large = { width: Math.round(photo.width * scale), height: Math.round(photo.height * scale) };
  const middle = (from: 'left' | 'top', to: 'right' | 'bottom') =>
    faces.length ? (faces.reduce((sum, face) => sum + face[from] + face[to], 0) / 2 / faces.length) * scale : undefined;
  const [left, top] = [
    begin(large.width, width, middle('left', 'right')),
    begin(large.height, height, middle('top', 'bottom')),
  ];
  const placed = async (mark: Mask) => {
    const [whole, out] = [await resizeMask(mark, photo, large.width, large.height), new Float32Array(width * height)];
    for (let row = 0; row < height; row++) {
      const start = (top + row) * large.width + left;
      out.set(whole.subarray(start, start + width), row * width);
    }
    return out;
  };
  const [seen, outline, others] = await Promise.all([
    resize(photo, large.width, large.height).then((whole) => crop(whole, { left, top, width, height })),
    placed(mask),
    eachMark(marks, placed),
  ]);
  return {
    photo: seen,
    mask: outline,
    faces: faces.map((face) => placedFace(face, scale, -left, -top)),
    marks: others,
  };
}
