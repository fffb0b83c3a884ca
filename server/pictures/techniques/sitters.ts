import type { Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { thingsIn } from '../base/things.ts';
import { aboveLeftovers, belongsThere, fromTheHips, withoutSeat } from '../places/at-home.ts';
import { withoutCaps } from '../places/bare-heads.ts';
import { covered } from '../places/covered.ts';
import { boxOf, cutSides, eachMark, type Framing, framed, laid, type People } from '../places/frame.ts';
import { cutFaceless, peopleIn } from '../places/in-place.ts';
import type { UserPhoto } from '../user-photo.ts';
import { mattHair } from './hair.ts';
import { marked } from './study.ts';
import { withWarmShade } from './warm-shade.ts';

/** Whom a photo is of. */
export interface Sitters extends People {
  /** No parts of theirs are known, only colours. */
  isPet: boolean;
}

/** Who is smaller than this share of a picture belongs to the landscape. */
const smallestFace = 0.035;

const toBytes = (mask: Mask) => new Uint8Array(mask.map((value) => value * 255));
const fromBytes = (bytes: Uint8Array) => new Float32Array(bytes).map((value) => value / 255);

/** With marks for hair and skin: found once, since nets would take longer than all of a drawing. */
export async function withMarks<T extends People>(user: UserPhoto, sitters: T): Promise<T> {
  const found = await user.find('drawn-marks-12', async () => eachMark((await marked(sitters)).marks, toBytes));
  return { ...sitters, marks: await eachMark(found, fromBytes) };
}

/** Whether all of these are the faces of animals: some dogs look much like people. */
async function areOfPets(user: UserPhoto, faces: readonly Face[]): Promise<boolean> {
  const things = await thingsIn(user);
  if (things.some(({ kind }) => kind === 0)) return false;
  const pets = things.filter(({ kind }) => kind >= 14 && kind <= 23);
  return faces.every((face) => {
    const [x, y] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
    return pets.some(({ left, right, top, bottom }) => x > left && x < right && y > top && y < bottom);
  });
}

/** Those near, or else who turns away, or a pet. */
export async function sittersIn(user: UserPhoto): Promise<Sitters | undefined> {
  const people = await peopleIn(user);
  const isNear = people?.faces.some(({ top, bottom }) => bottom - top > people.photo.height * smallestFace);
  if (!people || !isNear) {
    const faceless = await cutFaceless(user);
    return faceless && withMarks(user, faceless);
  }
  const isPet = await areOfPets(user, people.faces);
  return withMarks(user, { ...people, isPet, faces: isPet ? [] : people.faces });
}

/** Their photo, as it can be drawn in few colours: nobody's hair has holes of light, and no bald head is white. */
export async function drawable(photo: Photo, sitters: Sitters): Promise<Photo> {
  if (!sitters.faces.length || !sitters.marks?.hair) return photo;
  const warm = withWarmShade(mattHair(photo, sitters.marks.hair, sitters.faces), sitters);
  return (await withoutCaps({ ...sitters, photo: warm })).photo;
}

/** Whoever is alone low in a photo is taken from closer by: a drawing of somebody small below much sky is an empty sheet. */
function closer({ photo, mask, faces }: Sitters, framing: Framing): Framing {
  const [face] = faces;
  if (!face || faces.length > 1 || !cutSides(mask, photo).bottom) return framing;
  const crown = (face.top - 0.6 * (face.bottom - face.top)) / photo.height;
  return { ...framing, zoom: Math.max(framing.zoom, Math.min(1.6, (framing.zoom * 0.86) / (1 - crown))) };
}

/** A pet that the photo doesn't cut off lies in the middle. Else it stays where it is, so that the same edges cut it off. */
function petIn(pet: People, size: Size): Promise<People> {
  const cut = cutSides(pet.mask, pet.photo);
  if (cut.left || cut.right || cut.top || cut.bottom) return covered(pet, size);
  const { left, right, top, bottom } = boxOf(pet);
  const scale = Math.min((size.width * 0.74) / (right - left), (size.height * 0.74) / (bottom - top));
  const x = size.width / 2 - ((left + right) / 2) * scale;
  return laid(pet, size, { scale, x, y: size.height * 0.94 - bottom * scale });
}

/** Whether somebody is seen down to the feet and does nothing. Of their face not much would be left in a drawing; a skater needs the board. */
function justStands({ photo, mask, faces }: Sitters): boolean {
  if (faces.length > 1 || cutSides(mask, photo).bottom) return false;
  const { left, right, top, bottom } = boxOf({ photo, mask, faces });
  return right - left < 0.42 * (bottom - top);
}

/** Whether the table that stayed behind has left a hole between them. */
export function isTornApart({ faces, photo: { width } }: People): boolean {
  const row = [...faces].sort((a, b) => a.left - b.left);
  return row.some(
    ({ left }, at) => at > 0 && left - Math.max(...row.slice(0, at).map(({ right }) => right)) > 0.25 * width,
  );
}

/** Lays them into a picture without their place: all of them, or else only head and shoulders. */
export async function posed(
  user: UserPhoto,
  sitters: Sitters,
  size: Size,
  framing: Framing,
): Promise<People | undefined> {
  if (sitters.isPet) return petIn(sitters, size);
  const whole = await aboveLeftovers(user, sitters);
  if (await belongsThere(user, sitters)) {
    const near = await withoutSeat(user, whole, size);
    return near && isTornApart(near) ? undefined : near;
  }
  const near = justStands(whole) ? await fromTheHips(whole, size) : undefined;
  return near ?? framed(whole, size, closer(whole, framing));
}
