import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { seen } from '../../base/seen.ts';
import { Refusal } from '../../refusal.ts';
import { skinOf, turned } from './face.ts';
import { belowTeeth, showsLips, showsTeeth, whereLipsMeet } from './lip-lines.ts';
import type { Parting } from './parted-lips.ts';
import type { Mimic } from './pulls.ts';
import type { Spot, Upright } from './upright.ts';

/** The mesh sees a little between closed lips, too. */
export const leastGap = 0.045;
/** A mouth as open as that shows the tongue. */
const mostOpen = 0.2;

export const gapOf = ({ points }: Upright) => (points[14] as Spot)[1] - (points[13] as Spot)[1];

/** How the lips of a face part for an expression, and the face with the exact lines between which they do. */
export function partingOf(
  photo: Photo,
  face: Face,
  head: Upright,
  { parted, laugh }: Mimic,
): { face: Face; how: Parting } | undefined {
  if (!laugh) return undefined;
  const gap = gapOf(head);
  if (gap > mostOpen) throw new Refusal('Choose a photo with the mouth closed.');
  // One's own teeth stay, and the mouth opens farther below them.
  if (gap > leastGap && showsTeeth(photo, face))
    return {
      face: belowTeeth(photo, face),
      how: { tall: laugh, upper: 0, arch: 0.6, teeth: 'none' },
    };
  if (!showsLips(photo, face, seen(skinOf(photo, face), 0))) throw new Refusal('Choose a photo that shows the lips.');
  if (!parted) return undefined;
  // The farther aside, the more a wide mouth looks crooked.
  const tall = parted.tall * (1 - 0.5 * smooth(0.4, 1.5, turned(face)));
  return { face: whereLipsMeet(photo, face), how: { ...parted, tall } };
}
