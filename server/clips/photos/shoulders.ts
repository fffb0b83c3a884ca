import { type Face, placedFace } from '../../pictures/base/faces.ts';
import type { People } from '../../pictures/places/frame.ts';

/** Somebody with one face. */
export interface Person extends People {
  faces: [Face];
}

/** From the middle of a face to the outside of an arm, in heights of the face. */
const shoulder = 1.3;

/** Shoulders that the photo's sides cut off go on, as round as they are: out of what is next to the edge. */
export function withShoulders({ photo, mask, faces: [face] }: Person): Person {
  const { width, height } = photo;
  const tall = face.bottom - face.top;
  const middle = (face.left + face.right) / 2;
  /** How far they go on beyond a side. Hair is cut off at the height of the face: a little more of it will do. */
  const missing = (edge: number) => {
    let row = 0;
    while (row < height && (mask[row * width + edge] as number) < 0.5) row++;
    if (row === height) return 0;
    const wanted = row < face.bottom ? 0.2 : shoulder - Math.abs(edge - middle) / tall;
    return Math.round(Math.max(0.15, wanted) * tall);
  };
  const [left, right] = [missing(1), missing(width - 2)];
  const wide = width + left + right;
  const data = new Uint8ClampedArray(wide * height * 3);
  const cover = new Float32Array(wide * height);
  // Cloth goes on like this strip of it, to and fro.
  const strip = tall * 0.12;
  for (let x = 0; x < wide; x++) {
    const out = Math.max(left - x, x - left - width + 1, 0);
    const [edge, inward, reach] = x < left ? [1, 1, left] : [width - 2, -1, right];
    const fold = out % (2 * strip);
    const column = out ? Math.round(edge + inward * Math.min(fold, 2 * strip - fold)) : x - left;
    const outline = out ? edge : column;
    const drop = out ? Math.round(reach * (1 - Math.sqrt(Math.max(0, 1 - (out / reach) ** 2)))) : 0;
    const soft = out ? Math.min(1, (reach - out) / 3) : 1;
    for (let y = drop; y < height; y++) {
      const [row, to] = [(y - drop) * width, y * wide + x];
      const at = row + column;
      data[to * 3] = photo.data[at * 3] as number;
      data[to * 3 + 1] = photo.data[at * 3 + 1] as number;
      data[to * 3 + 2] = photo.data[at * 3 + 2] as number;
      cover[to] = (mask[row + outline] as number) * soft;
    }
  }
  return { photo: { data, width: wide, height }, mask: cover, faces: [placedFace(face, 1, left)] };
}
