import type { Photo } from '../base/photo.ts';
import { Refusal } from '../order.ts';

/** Gives the result, unless nobody could tell it from the photo. */
export function changed(photo: Photo, result: Photo): Photo {
  let count = 0;
  for (let at = 1; at < photo.data.length; at += 3)
    if (Math.abs((photo.data[at] as number) - (result.data[at] as number)) > 8) count++;
  if (count < photo.width * photo.height * 0.0015) throw new Refusal('Nothing could be changed in the photo.');
  return result;
}
