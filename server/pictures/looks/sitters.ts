import type { Size } from '../../art/kit/picture.ts';
import type { Photo } from '../base/photo.ts';
import { belongsThere, withoutSeat } from '../places/at-home.ts';
import { covered } from '../places/covered.ts';
import { cutSides, type Framing, framed, type People } from '../places/frame.ts';
import { cutFaceless, peopleIn } from '../places/in-place.ts';
import { mattHair } from '../techniques/hair.ts';
import { partsIn } from '../tools/bodies/worn.ts';
import type { UserPhoto } from '../user-photo.ts';

/** Whom a photo is of. */
export interface Sitters extends People {
  /** No parts of theirs are known, only colours. */
  isPet: boolean;
}

/** Who is smaller than this share of a picture belongs to the landscape. */
const smallestFace = 0.035;

/** Those near, or else who turns away, or a pet. */
export async function sittersIn(user: UserPhoto): Promise<Sitters | undefined> {
  const people = await peopleIn(user);
  return people?.faces.some(({ top, bottom }) => bottom - top > people.photo.height * smallestFace)
    ? { ...people, isPet: false }
    : cutFaceless(user);
}

/** Their photo, as it can be drawn in few colours: nobody's hair has holes of light. */
export async function drawable(user: UserPhoto, photo: Photo, { faces }: Sitters): Promise<Photo> {
  if (!faces.length) return photo;
  return mattHair(photo, (await partsIn(user, Math.max(photo.width, photo.height))).hair, faces);
}

/** Whoever is alone low in a photo is taken from closer by: a drawing of somebody small below much sky is an empty sheet. */
function closer({ photo, mask, faces }: Sitters, framing: Framing): Framing {
  const [face] = faces;
  if (!face || faces.length > 1 || !cutSides(mask, photo).bottom) return framing;
  const crown = (face.top - 0.6 * (face.bottom - face.top)) / photo.height;
  return { ...framing, zoom: Math.max(framing.zoom, Math.min(1.6, (framing.zoom * 0.86) / (1 - crown))) };
}

/** Lays them into a picture without their place: all of them, or else only head and shoulders. */
export async function posed(
  user: UserPhoto,
  sitters: Sitters,
  size: Size,
  framing: Framing,
): Promise<People | undefined> {
  // Pets stay where they are, so that the photo's edges cut them off as before.
  if (sitters.isPet) return covered(sitters, size);
  return (await belongsThere(user, sitters))
    ? withoutSeat(user, sitters, size)
    : framed(sitters, size, closer(sitters, framing));
}
