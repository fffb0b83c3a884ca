import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { Refusal } from '../../refusal.ts';
import { withClosedLips } from './closed-lips.ts';
import { tallOf, turned } from './face.ts';
import { gladnessOf } from './gladness.ts';
import { isInShade, showsTeeth, toCorners } from './lip-lines.ts';
import type { Parting } from './parted-lips.ts';
import { gapOf, leastGap, mostOpen, ownTeethOf, partingOf } from './parting.ts';
import type { Mimic } from './pulls.ts';
import type { Spot, Upright } from './upright.ts';

/** Pixels of a face whose lips can be closed or parted. With fewer, that is a scar or a dark gap. */
const leastTall = 70;
/** Lips that are so far apart for the mesh may show a dark gap. Pulled into a smile, that would grow. */
const leastSeen = 0.018;
/** How far aside somebody may look whose lips part: there the mesh only guesses how. */
const mostParted = 1.7;

/** A mouth as it is before its lips move. */
export interface Mouth {
  photo: Photo;
  face: Face;
  /** How its lips part, and the face with the exact lines between which they do. */
  parting: { face: Face; how: Parting } | undefined;
  /** Whether it was open and has been closed. */
  isClosed: boolean;
  /** How much gladder it gets, at least and at most. */
  by: Mimic['by'];
}

/** Whether lips are pursed for a kiss: merely pulled into a smile, they would be those of a fish. */
export function arePursed({ points }: Upright): boolean {
  const at = (point: number) => points[point] as Spot;
  const thick = at(17)[1] - at(14)[1] + at(13)[1] - at(0)[1];
  return thick > (at(291)[0] - at(61)[0]) * 0.42;
}

/** Whether somebody smiles and shows it: a little more of that nobody would see. */
export function smilesOpenly(face: Upright): boolean {
  const [left, right, upper, lower] = [61, 291, 13, 14].map((point) => (face.points[point] as Spot)[1]) as [
    number,
    number,
    number,
    number,
  ];
  const rise = (upper + lower - left - right) / 2;
  return gapOf(face) > leastGap && (rise > 0.033 || (rise > 0.01 && gapOf(face) > 2 * leastGap));
}

/** Gets the mouth of a real face ready: closed, unless its own teeth may stay in sight. */
export function mouthOf(
  photo: Photo,
  face: Face,
  seen: Upright,
  { teeth, parted, by, leastClosed = by[0] }: Mimic,
): Mouth {
  const isOpen = gapOf(seen) > leastGap;
  if (teeth && isInShade(photo, face)) throw new Refusal('Choose a photo that shows the lips.');
  // Lips that were about to speak would sneer: only of somebody who begins to smile they stay open.
  if (teeth && isOpen && gladnessOf(seen) > 0.2 && showsTeeth(photo, face)) {
    const parting = ownTeethOf(photo, face);
    return { photo, face: parting.face, parting, isClosed: false, by };
  }
  // A laugh is surprised as it is: closed first, it would open again to a small dark hole.
  if (parted && isOpen && gladnessOf(seen) > 0.4 && showsTeeth(photo, face)) {
    const own = ownTeethOf(photo, face);
    const parting = { ...own, how: { ...own.how, tall: 0.06 } };
    return { photo, face: parting.face, parting, isClosed: false, by: [-0.35, -0.1] };
  }
  if (parted && turned(face) > mostParted) throw new Refusal('Choose a photo that shows the face from the front.');
  if (gapOf(seen) > mostOpen) throw new Refusal('Choose a photo with the mouth closed.');
  if ((isOpen || parted) && tallOf(face) < leastTall) throw new Refusal('Choose a photo in which the face is larger.');
  const isClosed = isOpen || (gapOf(seen) > leastSeen && tallOf(face) > leastTall);
  const closed = isClosed ? withClosedLips(photo, toCorners(photo, face)) : { photo, face };
  return {
    ...closed,
    parting: parted && partingOf(closed.photo, closed.face, parted),
    isClosed,
    by: isClosed ? [by[0], by[1] * 0.8] : [leastClosed, by[1]],
  };
}
