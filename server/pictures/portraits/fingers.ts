import type { Size } from '../../art/kit/picture.ts';
import { type Face, placedFace } from '../base/faces.ts';
import { type Mask, resize, resizeMask } from '../base/photo.ts';
import { grow, pieces, soften } from '../base/planes.ts';
import { mixPhotos } from '../base/tone.ts';
import type { People } from '../places/frame.ts';

/** Of a face's size, how much of a hand may go that a selfie cuts off. */
const mostOfHand = 0.07;

/** Fingertips at a side of a selfie, beside the hair that they hold: without their hand they are somebody else's. */
function cutFingers(skin: Mask, { width }: Size, { left, right, top, bottom }: Face): number[] {
  const wide = right - left;
  // An ear lies closer to the face.
  const isBeside = (x: number) => x < left - wide * 0.08 || x > right + wide * 0.08;
  return pieces(
    Uint8Array.from(skin, (bare) => Number(bare > 0.4)),
    width,
  )
    .filter((piece) => piece.length < wide * (bottom - top) * mostOfHand)
    .filter((piece) => piece.some((at) => Math.min(at % width, width - 1 - (at % width)) < 2))
    .filter((piece) => piece.every((at) => isBeside(at % width) && at < bottom * width))
    .flat();
}

/** Pixels of the longer side in which fingers are found. */
const longest = 130;

/**
 * Without them, in the photo too, or whoever looks at it again would find them. What lies around them goes on in their place: they are so
 * small that nobody misses the locks there.
 */
export async function withoutFingers(people: People, skin: Mask): Promise<People> {
  const { photo, mask, faces } = people;
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { width, height, data } = small;
  const [bare, outline] = (await Promise.all([skin, mask].map((one) => resizeMask(one, photo, width, height)))) as [
    Mask,
    Mask,
  ];
  const tips = cutFingers(bare, small, placedFace(faces[0] as Face, scale));
  if (!tips.length) return people;
  const found = new Float32Array(bare.length);
  for (const at of tips) found[at] = 1;
  const hidden = grow(found, width, height, 1.5);
  const around = (valueAt: (at: number) => number) =>
    soften(
      hidden.map((share, at) => (1 - share) * valueAt(at)),
      width,
      height,
      width / 26,
    );
  const all = around(() => 1).map((share) => Math.max(1e-4, share));
  const planes = [0, 1, 2].map((part) => around((at) => data[at * 3 + part] as number)) as [Mask, Mask, Mask];
  for (let at = 0; at < all.length; at++)
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = ((planes[part] as Mask)[at] as number) / (all[at] as number);
  const covers = around((at) => outline[at] as number).map((cover, at) => cover / (all[at] as number));
  const [gone, cover, ground] = await Promise.all([
    resizeMask(hidden, small, photo.width, photo.height),
    resizeMask(covers, small, photo.width, photo.height),
    resize(small, photo.width, photo.height),
  ]);
  return {
    ...people,
    photo: mixPhotos(photo, ground, (at) => gone[at] as number),
    mask: mask.map((own, at) => own + ((cover[at] as number) - own) * (gone[at] as number)),
  };
}
