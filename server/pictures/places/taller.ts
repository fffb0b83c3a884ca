import { placedFace } from '../base/faces.ts';
import type { Mask } from '../base/photo.ts';
import { cutSides, eachMark, type People, topOf } from './frame.ts';

/** How much longer chests become at most, and how far down a group may begin, in heights of the picture. */
const [longer, highest] = [0.7, 0.36];

/**
 * A group whom the photo cuts off at the chest, seen farther down: in a tall picture they would lie low, below much sky. Only what is
 * below their necks gets longer, the more the farther down it is.
 */
export async function standingTaller(people: People): Promise<People> {
  const { photo, mask, faces } = people;
  if (faces.length < 2 || !cutSides(mask, photo).bottom) return people;
  const { width, height } = photo;
  const lowest = faces.reduce((low, face) => (face.bottom > low.bottom ? face : low));
  const neck = Math.round(lowest.bottom + (lowest.bottom - lowest.top) * 0.3);
  const room = Math.round(Math.min(longer * (height - neck), topOf(people).crown - highest * height));
  if (room < 8) return people;
  const rows = Float32Array.from({ length: height }, (_, y) => {
    const far = y + room - neck;
    return Math.min(height - 1.001, far <= 0 ? y + room : neck + far - room * (far / (height + room - neck)) ** 1.5);
  });
  const lifted = <Plane extends Mask | Uint8ClampedArray>(plane: Plane, parts: number): Plane => {
    const out = plane.slice() as Plane;
    const wide = width * parts;
    for (let y = 0, to = 0; y < height; y++) {
      const row = rows[y] as number;
      const [from, share] = [Math.floor(row) * wide, row % 1];
      for (let x = 0; x < wide; x++, to++)
        out[to] = (plane[from + x] as number) * (1 - share) + (plane[from + wide + x] as number) * share;
    }
    return out;
  };
  return {
    photo: { ...photo, data: lifted(photo.data, 3) },
    mask: lifted(mask, 1),
    faces: faces.map((face) => placedFace(face, 1, 0, -room)),
    marks: await eachMark(people.marks, (mark) => lifted(mark, 1)),
  };
}
