/*
 * Flips a photo left to right, and with it everything measured on it by the same width, so that
 * mask, marks and faces still fit the people.
 */
import type { Point } from '../base/faces.ts';
import type { Photo } from '../base/photo.ts';
import { inMirror } from '../base/planes.ts';
import type { People } from './frame.ts';

/** A photo seen in a mirror. */
export const flopped = (photo: Photo): Photo => ({ ...photo, data: inMirror(photo.data, photo.width, 3) });

/** People of a photo seen in a mirror. */
export function mirrored({ photo, mask, faces, marks }: People): People {
  const { width } = photo;
  // The edges of a face trade places, so `left` stays the smaller: in a width of 100, 20 to 50
  // becomes 50 to 80.
  return {
    photo: flopped(photo),
    mask: inMirror(mask, width),
    marks: marks && Object.fromEntries(Object.entries(marks).map(([name, mark]) => [name, inMirror(mark, width)])),
    faces: faces.map((face) => ({
      ...face,
      left: width - face.right,
      right: width - face.left,
      points: face.points.map(([x, y, z]): Point => [width - x, y, z]),
    })),
  };
}
