import type { Size } from '../../../art/kit/picture.ts';
import { type Face, placedFace } from '../../base/faces.ts';
import { splitPeople } from '../../base/people.ts';
import { type Area, crop, type Mask, type Photo } from '../../base/photo.ts';
import { pieces } from '../../base/planes.ts';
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

/** A head with all the hair that hangs from it, and so much room around that, in heights of the face. */
function areaOf(face: Face, isHair: (x: number, y: number) => boolean, { width, height }: Size, room: number): Area {
  const [tall, middle] = [tallOf(face), (face.left + face.right) / 2];
  const [from, to] = [Math.floor(Math.max(0, middle - tall * 2.8)), Math.floor(Math.min(width, middle + tall * 2.8))];
  const [above, below] = [Math.max(0, face.top - tall), Math.min(height, face.bottom + tall * 5)].map(Math.floor) as [
    number,
    number,
  ];
  let [left, right, top, bottom] = [face.left, face.right, face.top, face.bottom];
  for (let y = above; y < below; y += 2)
    for (let x = from; x < to; x += 2) {
      if (!isHair(x, y)) continue;
      if (x < left) left = x;
      else if (x > right) right = x;
      if (y < top) top = y;
      bottom = Math.max(bottom, y);
    }
  const far = tall * room;
  const [x, y] = [Math.max(from, Math.floor(left - far)), Math.max(above, Math.floor(top - far))];
  return {
    left: x,
    top: y,
    width: Math.min(to, Math.ceil(right + far)) - x,
    height: Math.min(below, Math.ceil(bottom + far)) - y,
  };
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

/** Takes out what only has the colour of hair: fur in a collar hangs together with no head. */
function withoutCollars(hair: Mask, face: Face, width: number): void {
  const solid = new Uint8Array(hair.length);
  for (let at = 0; at < hair.length; at++) solid[at] = (hair[at] as number) > 0.05 ? 1 : 0;
  const all = pieces(solid, width);
  const most = Math.max(0, ...all.map((piece) => piece.length));
  for (const piece of all) {
    if (piece.length > most * 0.2) continue;
    const top = piece.reduce((least, at) => Math.min(least, at), hair.length) / width;
    if (top > face.bottom - tallOf(face) * 0.1) for (const at of piece) hair[at] = 0;
  }
}

/** Everybody's hair, with so much room around it, in heights of the face. */
export async function headsIn(user: UserPhoto, longest: number, room = 3): Promise<Head[]> {
  const [photo, faces, people] = [await user.at(longest), await clearFaces(user, longest), await user.people(longest)];
  const [first] = faces;
  if (!people) throw new Refusal('Choose a photo with a person in it.');
  const [{ hair }, owner] = [await partsIn(user, longest), await splitPeople(photo, people, faces)];
  return Promise.all(
    faces.flatMap((face, index) => {
      if (tallOf(face) <= tallOf(first) * least) return [];
      // Single hairs at the edge are nobody's, and so everybody's.
      const isOwn = (x: number, y: number) => {
        const head = headAt(faces, x, y);
        const nearest = owner[y * photo.width + x];
        return head === index || (head < 0 && (nearest === index || nearest === -1));
      };
      const isHair = (x: number, y: number) => (hair[y * photo.width + x] as number) > 0.1 && isOwn(x, y);
      const area = areaOf(face, isHair, photo, room);
      const { left, top, width, height } = area;
      const [own, strange, all] = [0, 1, 2].map(() => new Float32Array(width * height)) as [Mask, Mask, Mask];
      for (let at = 0; at < own.length; at++) {
        const from = (top + Math.floor(at / width)) * photo.width + left + (at % width);
        all[at] = people[from] as number;
        if (!hair[from]) continue;
        const mask = isOwn(left + (at % width), top + Math.floor(at / width)) ? own : strange;
        mask[at] = hair[from] as number;
      }
      const placed = placedFace(face, 1, -left, -top);
      withoutCollars(own, placed, width);
      return crop(photo, area).then(
        (near): Head => ({
          photo: near,
          face: placed,
          hair: own,
          strange,
          people: all,
          area,
        }),
      );
    }),
  );
}
