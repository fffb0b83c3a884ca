import type { Photo } from '../base/photo.ts';
import { Refusal } from '../refusal.ts';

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

/** Gives the result, unless nobody could tell it from the photo. */
export function changed(photo: Photo, result: Photo): Photo {
  if (isAlike(photo, result)) throw new Refusal('Nothing could be changed in the photo.');
  return result;
}
