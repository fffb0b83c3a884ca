import type { Size } from '../../../art/kit/picture.ts';
import { type Face, placedFace } from '../../base/faces.ts';
import { splitPeople } from '../../base/people.ts';
import { type Area, crop, type Mask, type Photo } from '../../base/photo.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import { partsIn } from './worn.ts';

/** Heads smaller than this share of the largest are those of passers-by. */
const least = 0.4;

/** Somebody of a photo, cut out of it, with their hair. */
interface Head {
  photo: Photo;
  face: Face;
  hair: Mask;
  /** Hair of others that is there as well. */
  strange: Mask;
  /** Whoever is there, with all that they wear. */
  people: Mask;
  area: Area;
}

/** A head with all the hair that may hang from it. */
function areaOf(face: Face, { width, height }: Size): Area {
  const [tall, middle] = [tallOf(face), (face.left + face.right) / 2];
  const left = Math.floor(Math.max(0, middle - tall * 1.7));
  const top = Math.floor(Math.max(0, face.top - tall));
  const right = Math.floor(Math.min(width, middle + tall * 1.7));
  return { left, top, width: right - left, height: Math.floor(Math.min(height, face.bottom + tall * 3.2)) - top };
}

/**
 * Whose head is so close that all hair there is theirs. Heads side by side have the same colours, and the way from face to hair
 * often leads over a neighbour.
 */
function headAt(faces: readonly Face[], x: number, y: number): number {
  let [best, least] = [-1, 1.05];
  for (let index = 0; index < faces.length; index++) {
    const { left, right, top, bottom } = faces[index] as Face;
    const tall = bottom - top;
    const far = Math.hypot(x - (left + right) / 2, y - (top + tall * 0.4)) / tall;
    if (far < least) [best, least] = [index, far];
  }
  return best;
}

/** Everybody's hair. */
export async function headsIn(user: UserPhoto, longest: number): Promise<Head[]> {
  const [photo, faces, people] = [await user.at(longest), await clearFaces(user, longest), await user.people(longest)];
  const [first] = faces;
  if (!people) throw new Refusal('Choose a photo with a person in it.');
  const [{ hair }, owner] = [await partsIn(user, longest), await splitPeople(photo, people, faces)];
  return Promise.all(
    faces.flatMap((face, index) => {
      if (tallOf(face) <= tallOf(first) * least) return [];
      const area = areaOf(face, photo);
      const { left, top, width, height } = area;
      const [own, strange, all] = [0, 1, 2].map(() => new Float32Array(width * height)) as [Mask, Mask, Mask];
      for (let at = 0; at < own.length; at++) {
        const from = (top + Math.floor(at / width)) * photo.width + left + (at % width);
        all[at] = people[from] as number;
        if (!hair[from]) continue;
        const head = headAt(faces, left + (at % width), top + Math.floor(at / width));
        // Single hairs at the edge are nobody's, and so everybody's.
        if (head === index || (head < 0 && (owner[from] === index || owner[from] === -1)))
          own[at] = hair[from] as number;
        else strange[at] = hair[from] as number;
      }
      return crop(photo, area).then(
        (near): Head => ({
          photo: near,
          face: placedFace(face, 1, -left, -top),
          hair: own,
          strange,
          people: all,
          area,
        }),
      );
    }),
  );
}
