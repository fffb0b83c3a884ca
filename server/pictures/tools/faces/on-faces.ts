import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { changed } from '../changed.ts';
import { clearFaces, isAskew, leastOf, mostTurned, tallOf, turned } from './face.ts';

/** Beside a face in front, those far behind are passers-by. */
const leastBeside = 0.45;
/** How tall the largest face that changes is beside the largest of all, at least. */
const leastChanged = 0.8;
/** Each takes up to a second. */
const mostFaces = 8;

/**
 * Changes one face after the other: all that aren't too far behind, or whom `choose` takes of them, and that are `least` pixels tall.
 * It only refuses if none can be changed, for the reason that the largest gives.
 */
export async function onFaces(
  user: UserPhoto,
  change: (photo: Photo, face: Face) => Promise<Photo>,
  choose: (photo: Photo, faces: readonly Face[]) => Promise<readonly Face[]>,
  least: number,
): Promise<Photo> {
  const [whole, all] = [await user.at(4096), await clearFaces(user, 4096)];
  const near = all.slice(0, mostFaces).filter((face) => tallOf(face) >= tallOf(all[0]) * leastBeside);
  if (!near.some((face) => tallOf(face) >= least)) throw new Refusal('Choose a photo in which the face is larger.');
  let result = whole;
  let refusal: Refusal | undefined;
  const chosen = (await choose(whole, near)).filter((face) => tallOf(face) >= least);
  if (!chosen.length) throw new Refusal('Choose a photo in which the face is larger.');
  let [largest, count] = [0, 0];
  for (const face of chosen) {
    try {
      if (turned(face) > mostTurned || isAskew(face))
        throw new Refusal('Choose a photo that shows the face from the front.');
      const made = await change(result, face);
      result = changed(result, made, 'Nothing could be changed. Choose another photo.', leastOf(whole, face));
      largest = Math.max(largest, tallOf(face));
      count++;
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      refusal ??= error;
    }
  }
  // Only somebody behind the others would have changed, or one of many friends.
  if (refusal && (largest < tallOf(chosen[0] as Face) * leastChanged || count * 2 < chosen.length)) throw refusal;
  return result;
}
