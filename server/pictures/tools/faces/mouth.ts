import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { Refusal } from '../../refusal.ts';
import { withClosedLips } from './closed-lips.ts';
import { tallOf, turned } from './face.ts';
import { gladnessOf } from './gladness.ts';
import { belowTeeth, isInShade, isLipInside, showsTeeth, toCorners } from './lip-lines.ts';
import type { Parting } from './parted-lips.ts';
import { gapOf, leastGap, mostOpen, partingOf } from './parting.ts';
import type { Mimic } from './pulls.ts';
import { type Spot, type Upright, upright } from './upright.ts';

/** Pixels of a face whose lips can be closed or parted. With fewer, that is a scar or a dark gap. */
const leastTall = 70;
/** Lips that are less far apart for the mesh are closed, unless teeth show. */
const leastSeen = 0.06;
/** How far aside somebody may look whose lips part: there the mesh only guesses how. */
const mostParted = 1.05;
/** The same for an open mouth: closed, it would reach beyond the jaw. */
const mostLaughing = 1.3;

/** How glad closed lips are, at the least, that have laughed. */
const leastClosedGlad = -0.2;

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
  const wide = at(291)[0] - at(61)[0];
  return wide < 0.5 || thick > wide * 0.42;
}

/** Whether an open mouth is as glad as it can be: its lips are stretched. */
export const isGrin = (face: Upright) => gapOf(face) > 0.035 && gladnessOf(face) + 3 * gapOf(face) > 0.8;

/** Whether somebody smiles and shows it. Lips that are only open are less wide. */
function smilesOpenly(photo: Photo, face: Face): boolean {
  const seen = upright(face);
  if (gapOf(seen) < 0.035) return false;
  const [left, right] = [61, 291].map((point) => seen.points[point] as Spot) as [Spot, Spot];
  return gladnessOf(seen) > 0.5 || (right[0] - left[0] > 0.605 && showsTeeth(photo, face));
}

/** Gets the mouth of a real face ready: closed, unless a laugh may stay. */
export function mouthOf(
  photo: Photo,
  face: Face,
  seen: Upright,
  { smiles, parted, by, leastClosed = by[0] }: Mimic,
): Mouth {
  const isOpen = smilesOpenly(photo, face) || gapOf(seen) > (showsTeeth(photo, face) ? leastGap : leastSeen);
  if (smiles && isInShade(photo, face)) throw new Refusal('Choose a photo that shows the lips.');
  if (isOpen && (gapOf(seen) > mostOpen || isLipInside(photo, face)))
    throw new Refusal('Choose a photo with the mouth closed.');
  if (isOpen && turned(face) > mostLaughing) throw new Refusal('Choose a photo that shows the face from the front.');
  // A laugh opens farther: closed first, it would be a small dark hole.
  if (parted && isOpen && showsTeeth(photo, face)) {
    const how: Parting = { tall: 0.15, upper: 0, arch: 0.55, hasTeeth: true };
    return { photo, face, parting: { face: belowTeeth(photo, face), how }, isClosed: false, by: [-1.2, 0] };
  }
  // Who shows teeth goes on showing them, or the smile would be less of one.
  if (smiles && isOpen && (smilesOpenly(photo, face) || showsTeeth(photo, face)))
    return { photo, face, parting: undefined, isClosed: false, by: [0.45, 0.7] };
  if (parted && turned(face) > mostParted) throw new Refusal('Choose a photo that shows the face from the front.');
  if ((isOpen || parted) && tallOf(face) < leastTall) throw new Refusal('Choose a photo in which the face is larger.');
  const closed = isOpen ? withClosedLips(photo, toCorners(photo, face)) : { photo, face };
  // Corners that hang below a laugh aren't where the mesh has them.
  if (isOpen && !parted && gladnessOf(upright(closed.face)) < leastClosedGlad)
    throw new Refusal('Choose a photo with the mouth closed.');
  return {
    ...closed,
    parting: parted && partingOf(closed.photo, closed.face, parted),
    isClosed: isOpen,
    by: isOpen ? [by[0], by[1] * 0.65] : [leastClosed, by[1]],
  };
}
