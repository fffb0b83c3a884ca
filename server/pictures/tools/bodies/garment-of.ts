import { placedFace } from '../../base/faces.ts';
import { type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { type Body, bodyIn, facelessIn } from './body.ts';
import { withCloseCloth } from './close-cloth.ts';
import { upperGarment } from './garment.ts';
import { onePiece } from './one-piece.ts';
import { partsOf } from './parts.ts';
import { partsIn } from './worn.ts';

/** The size at which parts are found. */
const viewed = 1024;

/** Whether a pixel lies between shoulders and hips. */
const trunkOf = ({ photo, shoulders, hips, middle, half }: Body, { width }: Photo) => {
  const scale = photo.width / width;
  return (at: number): number => {
    const y = Math.floor(at / width) * scale;
    return Number(y > shoulders && y < hips && Math.abs((at % width) * scale - middle(y)) < half);
  };
};

/** What somebody without a face wears. */
async function clothesOf(user: UserPhoto, body: Body, longest: number): Promise<Mask> {
  const { face, outline, photo } = body;
  const [small, large] = [await user.at(), await user.at(longest)];
  const near = placedFace(face, small.width / photo.width);
  const people = await resizeMask(outline, photo, small.width, small.height);
  const { clothes, skin } = await partsOf(small, people, [near]);
  const isTrunk = trunkOf(body, small);
  const [bare, all] = [skin, people].map((mask) => mask.reduce((sum, value, at) => sum + value * isTrunk(at), 0));
  // Without a face the net has nothing to compare skin with, and takes some of a print for it.
  if ((bare as number) > (all as number) * 0.2) throw new Refusal('Choose a photo that shows the clothes clearly.');
  const worn = clothes.fill(0, 0, Math.floor(near.bottom) * small.width);
  return resizeMask(worn, small, large.width, large.height);
}

async function clothesIn(user: UserPhoto, { face, photo }: Body, longest: number): Promise<Mask> {
  const [small, large] = [await user.at(), await user.at(longest)];
  const parts = await partsIn(user, viewed);
  const clothes = withCloseCloth(small, parts, placedFace(face, small.width / photo.width));
  return resizeMask(clothes, small, large.width, large.height);
}

/** The garment on somebody's trunk, without what is worn over it or held before it, and how tall the face is. */
export async function garmentOf(user: UserPhoto, longest: number): Promise<{ worn: Mask; tall: number }> {
  const photo = await user.at(longest);
  const isSeen = (await user.faces()).length > 0;
  const faceless = isSeen ? undefined : await facelessIn(user);
  const body = faceless ?? (await bodyIn(user));
  const clothes = faceless ? await clothesOf(user, body, longest) : await clothesIn(user, body, longest);
  const worn = await onePiece(photo, await upperGarment(photo, clothes, body), body);
  return { worn, tall: (body.tall * photo.width) / body.photo.width };
}
