import { placedFace } from '../../base/faces.ts';
import { crop, type Mask, type Photo } from '../../base/photo.ts';
import { Refusal } from '../../refusal.ts';
import { facelessIn } from '../../tools/bodies/body.ts';
import { headsIn } from '../../tools/bodies/whose-hair.ts';
import { isAlike } from '../../tools/changed.ts';
import { dyed } from '../../tools/dyed-hair.ts';
import { lay } from '../../tools/hair.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { unclearHair } from '../colored.ts';

const total = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);

/** Above which height next to nothing of a mask lies. */
function topOf(mask: Mask, { width }: Photo): number {
  let left = total(mask) * 0.02;
  let at = 0;
  while (at < mask.length && left > 0) left -= mask[at++] as number;
  return Math.floor(at / width);
}

/** Clothes of somebody whose face can't be found: there, caps and shaded cheeks pass for cloth as well. */
export async function belowHead(user: UserPhoto, photo: Photo, clothes: Mask, people: Mask): Promise<Mask> {
  const { width, height } = photo;
  const top = topOf(people, photo);
  if (topOf(clothes, photo) > top + (height - top) * 0.3) return clothes;
  const unclear = new Refusal('Choose a photo that shows the clothes clearly.');
  const body = await facelessIn(user);
  if (!body) throw unclear;
  const face = placedFace(body.face, width / body.photo.width);
  const room = (face.right - face.left) / 2;
  const [left, right] = [Math.max(0, Math.round(face.left - room)), Math.min(width - 1, Math.round(face.right + room))];
  const own = clothes.slice();
  let cut = 0;
  for (let y = 0; y < face.bottom; y++) {
    // A head that goes on beside its place is bent, and nobody knows where it ends.
    cut += (clothes[y * width + left] as number) + (clothes[y * width + right] as number);
    own.fill(0, y * width + left, y * width + right + 1);
  }
  if (cut > (face.bottom - face.top) * 0.15) throw unclear;
  return own;
}

/** Everybody's hair that was painted over, as the dye of the editor colours it. */
export async function dyedHair(user: UserPhoto, photo: Photo, area: Mask, colour: string): Promise<Photo> {
  const longest = Math.max(photo.width, photo.height);
  const made = { ...photo, data: photo.data.slice() };
  const heads = await headsIn(user, longest).catch(unclearHair);
  let refusal: Refusal | undefined;
  for (const { face, hair, area: place } of heads.reverse()) {
    const near = await crop(photo, place);
    const own = hair.map((value, at) => {
      const from = (place.top + Math.floor(at / place.width)) * photo.width + place.left + (at % place.width);
      return Math.min(value, area[from] as number);
    });
    try {
      lay(await dyed(near, face, own, { colour }), near, made, place);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      refusal = error;
    }
  }
  if (refusal && isAlike(photo, made)) throw refusal;
  return made;
}
