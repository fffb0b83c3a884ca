import { isColourless } from '../base/colourless.ts';
import type { Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { type Reason, Refusal } from '../refusal.ts';

/** Whether nobody could tell two pictures apart: less than this share of their pixels differs. */
export function isAlike(a: Photo, b: Photo, share = 0.0015): boolean {
  if (a.width !== b.width || a.height !== b.height) return false;
  let count = 0;
  // Warmer light leaves green as it is.
  for (let at = 0; at < a.data.length; at += 3)
    if (
      Math.abs((a.data[at] as number) - (b.data[at] as number)) > 8 ||
      Math.abs((a.data[at + 1] as number) - (b.data[at + 1] as number)) > 8 ||
      Math.abs((a.data[at + 2] as number) - (b.data[at + 2] as number)) > 8
    )
      count++;
  return count < a.width * a.height * share;
}

/** In a black and white photo, or a brown one, whatever is new has the photo's own tint. */
function toneAlike(photo: Photo, { data }: Photo): Photo {
  const made = data.slice();
  for (let at = 0; at < made.length; at += 3) {
    const by = lightness(data, at) - lightness(photo.data, at);
    for (let part = at; part < at + 3; part++) made[part] = (photo.data[part] as number) + by;
  }
  return { ...photo, data: made };
}

/** Gives the result, unless nobody could tell it from the photo: then something is missing there. */
export function changed(photo: Photo, result: Photo, refusal: Reason, share?: number): Photo {
  const made = isColourless(photo) ? toneAlike(photo, result) : result;
  if (isAlike(photo, made, share)) throw new Refusal(refusal);
  return made;
}
