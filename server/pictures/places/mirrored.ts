import type { Point } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import type { People } from './frame.ts';

/** A photo seen in a mirror. */
export function flopped({ width, height, data }: Photo): Photo {
  const out = new Uint8ClampedArray(data.length);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const from = (y * width + x) * 3;
      const to = (y * width + width - 1 - x) * 3;
      out[to] = data[from] as number;
      out[to + 1] = data[from + 1] as number;
      out[to + 2] = data[from + 2] as number;
    }
  return { width, height, data: out };
}

/** People of a photo seen in a mirror. */
export function mirrored({ photo, mask, faces, marks }: People): People {
  const { width } = photo;
  const turned = (plane: Mask) => plane.map((_, at) => plane[at - 2 * (at % width) + width - 1] as number);
  return {
    photo: flopped(photo),
    mask: turned(mask),
    marks: marks && Object.fromEntries(Object.entries(marks).map(([name, mark]) => [name, turned(mark)])),
    faces: faces.map((face) => ({
      ...face,
      left: width - face.right,
      right: width - face.left,
      points: face.points.map(([x, y, z]): Point => [width - x, y, z]),
    })),
  };
}
