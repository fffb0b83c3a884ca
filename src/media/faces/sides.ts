import type { Point } from '../../platform/detection';
import { pictures, type Source } from '../../platform/pictures';
import type { Rect } from '../../platform/window';
import { meshInFaceBox } from './detect';

/** Each side of a face, from the ear to the chin, in the photo's pixels. */
export interface FaceSides {
  left: readonly [ear: Point, chin: Point];
  right: readonly [ear: Point, chin: Point];
}

/** Reads them off the mesh. Of a face seen from one side, the far ear lies as far out as there is room for a line. */
export function sidesOf(mesh: readonly Point[], { left, right }: Rect): FaceSides {
  const x = (place: number) => mesh[place]?.[0] ?? 0;
  const y = (place: number) => mesh[place]?.[1] ?? 0;
  const [nose, least] = [x(195), 0.2 * (right - left)];
  return {
    left: [
      [Math.min(...[234, 130, 143, 227, 468, 471].map(x), nose - least), y(234)],
      [Math.min(...[176, 152, 148, 175, 199].map(x)), y(176)],
    ],
    right: [
      [Math.max(...[454, 359, 372, 447, 473, 474].map(x), nose + least), y(454)],
      [Math.max(...[400, 152, 377, 175, 199].map(x)), y(400)],
    ],
  };
}

/** Measures the sides of all faces in a photo; one that can't be measured is left out. */
export async function measureSides(
  photo: Source,
  faces: readonly Rect[],
  signal?: AbortSignal,
): Promise<ReadonlyMap<Rect, FaceSides>> {
  const picture = await pictures.decode(photo);
  try {
    const found = new Map<Rect, FaceSides>();
    for (const face of faces) {
      signal?.throwIfAborted();
      const { landmarks } = await meshInFaceBox(picture, face, signal);
      if (landmarks.length) found.set(face, sidesOf(landmarks, face));
    }
    return found;
  } finally {
    picture.close();
  }
}
