import { smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { pieces, soften } from '../../base/planes.ts';
import { besideOf } from '../../base/seams.ts';
import { amongThem, type Seen, seen } from '../../base/seen.ts';

/** In squares of a face's height: larger pieces are sleeves. */
const largest = 0.4;

/**
 * Takes out small pieces that lie apart and are no part of a garment: painted nails and locks on an arm, which have other colours,
 * and what else is worn. `clothes` is all of that.
 */
export function withoutStrays({ data, width: w }: Photo, worn: Mask, clothes: Mask, tall: number): Mask {
  const all = pieces(
    Uint8Array.from(worn, (value) => Number(value > 0.15)),
    w,
  );
  const isSmall = (piece: readonly number[]) => piece.length < tall * tall * largest;
  const colourAt = (at: number) => seen(data, at * 3);
  const sure = all
    .filter((piece) => !isSmall(piece))
    .flat()
    .filter((at) => at % 13 === 0 && (worn[at] as number) > 0.9);
  if (!sure.length) return worn;
  const isCloth = amongThem(sure.map(colourAt));
  const rest = worn.slice();
  for (const piece of all.filter(isSmall)) {
    const usual = [0, 1, 2].map((part) => {
      const sorted = piece.map((at) => colourAt(at)[part] as number).sort((a, b) => a - b);
      return sorted[sorted.length >> 1];
    }) as Seen;
    const own = new Set(piece);
    const rim = piece.flatMap((at) => besideOf(at, w, worn.length)).filter((at) => at >= 0 && !own.has(at));
    const isAmongOthers = rim.filter((at) => (clothes[at] as number) > 0.5).length > rim.length * 0.5;
    const isLock = piece.length < rim.length * tall * 0.01;
    if (isAmongOthers || isLock || !isCloth(usual)) for (const at of piece) rest[at] = 0;
  }
  return rest;
}

/** In the midst of a garment all is cloth, but for hair: where a net was half sure, the old colour shone through. */
export function withoutHoles(worn: Mask, hair: Mask, { width, height }: Photo, tall: number): Mask {
  const solid = worn.map((value) => Number(value > 0.5));
  const near = soften(solid, width, height, tall / 14);
  return worn.map((value, at) =>
    Math.max(value, smooth(0.72, 0.88, near[at] as number) * smooth(0.2, 0.05, hair[at] as number)),
  );
}
