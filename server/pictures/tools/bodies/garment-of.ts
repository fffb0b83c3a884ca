import { placedFace } from '../../base/faces.ts';
import { type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { grow } from '../../base/planes.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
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
  // Of somebody who bends down, much is worn above the chin.
  const neck = Math.floor(near.bottom) * small.width;
  const wide = clothes.subarray(neck, neck + small.width).reduce((sum, value) => sum + value, 0);
  if (wide > (near.bottom - near.top) * 1.5) throw new Refusal('Choose a photo that shows the clothes clearly.');
  const worn = clothes.fill(0, 0, neck);
  return resizeMask(worn, small, large.width, large.height);
}

async function clothesIn(user: UserPhoto, { face, photo, outline }: Body, longest: number): Promise<Mask> {
  const [small, large] = [await user.at(), await user.at(longest)];
  const parts = await partsIn(user, viewed);
  const people = await resizeMask(outline, photo, small.width, small.height);
  const clothes = withCloseCloth(small, people, parts, placedFace(face, small.width / photo.width));
  return resizeMask(clothes, small, large.width, large.height);
}

/** How much of a garment's edge lies at what others wear: there nobody can tell where it ends. */
async function touching(
  photo: Photo,
  worn: Mask,
  clothes: Mask,
  { others, outline, photo: { width: w, height: h } }: Body,
) {
  if (!others) return 0;
  const [own, all] = await Promise.all([worn, clothes].map((mask) => resizeMask(mask, photo, w, h)));
  const strange = others.map((value, at) => (value > 0.5 && (all?.[at] as number) > 0.5 ? 1 : 0));
  const near = grow(strange, w, h, Math.max(3, Math.round(w / 200)));
  const isIn = (at: number) => ((own?.[at] ?? 0) > 0.5 ? 1 : 0);
  let [touched, edge] = [0, 1];
  for (let at = w; at < outline.length - w; at++) {
    if (!isIn(at) || isIn(at - 1) + isIn(at + 1) + isIn(at - w) + isIn(at + w) === 4) continue;
    edge++;
    touched += near[at] as number;
  }
  return touched / edge;
}

interface Worn {
  worn: Mask;
  tall: number;
}

async function wornBy(user: UserPhoto, body: Body, longest: number, hasFace: boolean): Promise<Worn> {
  const photo = await user.at(longest);
  const clothes = hasFace ? await clothesIn(user, body, longest) : await clothesOf(user, body, longest);
  const worn = await onePiece(photo, await upperGarment(photo, clothes, body), body);
  if ((await touching(photo, worn, clothes, body)) > 0.15)
    throw new Refusal('Choose a photo where people stand apart.');
  return { worn, tall: (body.tall * photo.width) / body.photo.width };
}

/** Of a group, whose clothes are tried. */
const mostTried = 4;

/**
 * The garment on somebody's trunk, without what is worn over it or held before it, and how tall the face is. In a group it is
 * that of the first who can be dressed without touching what others wear.
 */
export async function garmentOf(user: UserPhoto, longest: number): Promise<Worn> {
  const isSeen = (await user.faces()).length > 0;
  const faceless = isSeen ? undefined : await facelessIn(user);
  if (faceless) return wornBy(user, faceless, longest, false);
  const faces = await clearFaces(user, longest);
  let refusal: Refusal | undefined;
  for (const [whose, face] of faces.slice(0, mostTried).entries()) {
    if (tallOf(face) < tallOf(faces[0]) * 0.6) continue;
    try {
      return await wornBy(user, await bodyIn(user, whose), longest, true);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      refusal ??= error;
    }
  }
  throw refusal;
}
