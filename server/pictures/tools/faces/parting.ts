import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { seen } from '../../base/seen.ts';
import { Refusal } from '../../refusal.ts';
import { skinOf, turned } from './face.ts';
import { showsLips, whereLipsMeet } from './lip-lines.ts';
import type { Parting } from './parted-lips.ts';
import type { Spot, Upright } from './upright.ts';

/** The mesh sees a little between closed lips, too. */
export const leastGap = 0.045;
/** A mouth as open as that shows the tongue. */
export const mostOpen = 0.165;

export const gapOf = ({ points }: Upright) => (points[14] as Spot)[1] - (points[13] as Spot)[1];

/** How closed lips part, and the face with the exact line along which they do. */
export function partingOf(photo: Photo, face: Face, parted: Parting): { face: Face; how: Parting } {
  if (!showsLips(photo, face, seen(skinOf(photo, face), 0))) throw new Refusal('Choose a photo that shows the lips.');
  // The farther aside, the more a wide mouth looks crooked.
  const tall = parted.tall * (1 - 0.5 * smooth(0.4, 1.5, turned(face)));
  return { face: whereLipsMeet(photo, face), how: { ...parted, tall } };
}
