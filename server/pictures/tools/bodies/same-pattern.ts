import type { Mask, Photo } from '../../base/photo.ts';
import { grow, pieces } from '../../base/planes.ts';
import { apart, nearest, type Seen, seen, typical } from '../../base/seen.ts';

/** How many colours a pattern is told by, and how unlike them a pixel may be. */
const [most, farthest] = [6, 0.16];
/** How unlike each other the colours of a pattern are: folds of plain cloth differ less. */
const leastVaried = 0.14;
/** How much of another piece has to be in the same colours, each as often as in the garment. */
const leastAlike = 0.6;

/** How much of some places has each of the colours. */
function sharesOf({ data }: Photo, places: readonly number[], colours: readonly Seen[]): number[] {
  const shares = colours.map(() => 0);
  for (const at of places) {
    const own = seen(data, at * 3);
    const which = nearest(own, colours);
    if (apart(own, colours[which] as Seen) < farthest) shares[which] = (shares[which] as number) + 1 / places.length;
  }
  return shares;
}

/**
 * Whether a garment goes on beside what was found of it, in its very pattern: dyed in part, it would be torn. `rest` is what else
 * its wearer has on.
 */
export function isOnlyPart(photo: Photo, worn: Mask, rest: Mask, tall: number): boolean {
  const { width: w, height: h } = photo;
  const own = [...worn.keys()].filter((at) => at % 13 === 0 && (worn[at] as number) > 0.9);
  if (!own.length) return false;
  const colours = typical(
    own.map((at) => seen(photo.data, at * 3)),
    most,
  );
  const usual = sharesOf(photo, own, colours);
  let varied = 0;
  for (const [at, colour] of colours.entries())
    for (const [other, share] of usual.entries())
      varied += (usual[at] as number) * share * apart(colour, colours[other] as Seen);
  if (varied < leastVaried) return false;
  const near = grow(worn, w, h, Math.max(2, Math.round(tall / 12)));
  const open = rest.map((value, at) => Number(value > 0.5 && (worn[at] as number) < 0.5));
  return pieces(new Uint8Array(open), w).some((piece) => {
    if (piece.length < tall * tall * 0.3 || !piece.some((at) => (near[at] as number) > 0.5)) return false;
    const some = piece.filter((_, at) => at % 7 === 0);
    const shares = sharesOf(photo, some, colours);
    return shares.reduce((sum, share, at) => sum + Math.min(share, usual[at] as number), 0) > leastAlike;
  });
}
