import { smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { followEdges, grow, pieces, soften } from '../../base/planes.ts';
import { besideOf } from '../../base/seams.ts';
import { amongThem, apart, type Seen, seen, typical } from '../../base/seen.ts';

const usualOf = (colours: readonly Seen[]) =>
  [0, 1, 2].map((part) => {
    const sorted = colours.map((colour) => colour[part] as number).sort((a, b) => a - b);
    return sorted[sorted.length >> 1];
  }) as Seen;

/** In squares of a face's height: larger pieces are sleeves. */
const largest = 0.4;

/**
 * Takes out small pieces that lie apart and are no part of a garment: painted nails and locks on an arm, which have other colours,
 * and what else is worn. `clothes` is all of that.
 */
export function withoutStrays({ data, width: w }: Photo, worn: Mask, clothes: Mask, tall: number): Mask {
  const all = pieces(new Uint8Array(worn.map((value) => Number(value > 0.15))), w);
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
    const usual = usualOf(piece.map(colourAt));
    const own = new Set(piece);
    const rim = piece.flatMap((at) => besideOf(at, w, worn.length)).filter((at) => at >= 0 && !own.has(at));
    const isAmongOthers = rim.filter((at) => (clothes[at] as number) > 0.5).length > rim.length * 0.5;
    const isLock = piece.length < rim.length * tall * 0.01;
    if (isAmongOthers || isLock || !isCloth(usual)) for (const at of piece) rest[at] = 0;
  }
  return rest;
}

interface Worn {
  worn: Mask;
  tall: number;
  /** The row above which all cloth is a part of it. */
  waist: number;
}

/** The colours of what people wear above the waist; nothing where too little of it shows. */
export function coloursAbove({ data, width: w, height: h }: Photo, garments: readonly Worn[]): Seen[] {
  const above: Seen[] = [];
  let tallest = 0;
  for (const { worn, tall, waist } of garments) {
    tallest = Math.max(tallest, tall);
    const end = Math.min(h, Math.floor(waist)) * w;
    for (let at = 0; at < end; at += 7) if ((worn[at] as number) > 0.9) above.push(seen(data, at * 3));
  }
  return above.length * 7 < tallest * tallest * 0.2 ? [] : typical(above, 9);
}

/** Takes out what lies below somebody's waist in colours that nothing above it has: a neighbour's jeans, or a bag. */
export function withoutThingsBelow(photo: Photo, { worn, tall, waist }: Worn, own: readonly Seen[]): Mask {
  const { data, width: w, height: h } = photo;
  const end = Math.min(h, Math.floor(waist)) * w;
  if (end === worn.length || !own.length) return worn;
  const isOther = (at: number) => {
    const here = seen(data, at * 3);
    return own.every((colour) => apart(colour, here, 0.5) > 0.12);
  };
  const off = worn.map((value, at) => Number(at > end && value > 0.15 && isOther(at)));
  const thick = soften(off, w, h, tall / 30).map((value) => Number(value > 0.6));
  const taken = new Float32Array(w * h);
  for (const piece of pieces(new Uint8Array(thick), w))
    if (piece.length > tall * tall * 0.04) for (const at of piece) taken[at] = 1;
  if (!taken.includes(1)) return worn;
  const edge = followEdges(photo, grow(taken, w, h, Math.ceil(tall / 30)), 4, 1e-4);
  return worn.map((value, at) => value * smooth(0.6, 0.3, edge[at] as number));
}

/** In the midst of a garment all is cloth, but for hair: where a net was half sure, the old colour shone through. */
export function withoutHoles(worn: Mask, hair: Mask, { width, height }: Photo, tall: number): Mask {
  const solid = worn.map((value) => Number(value > 0.5));
  const near = soften(solid, width, height, tall / 14);
  return worn.map((value, at) =>
    Math.max(value, smooth(0.72, 0.88, near[at] as number) * smooth(0.2, 0.05, hair[at] as number)),
  );
}

/**
 * A piece of a skirt that was taken for something else, such as one in the shade of hands: below the `waist`, cloth that a garment
 * surrounds is a part of it.
 */
export function withSurrounded(worn: Mask, rest: Mask, width: number, waist: number): void {
  const open = rest.map((value, at) => Number(value > 0.5 && (worn[at] as number) < 0.5));
  for (const piece of pieces(new Uint8Array(open), width)) {
    if (piece.some((at) => at < waist * width)) continue;
    let [rim, own] = [0, 0];
    for (const at of piece)
      for (const to of [at % width ? at - 1 : -1, (at + 1) % width ? at + 1 : -1, at - width, at + width]) {
        if (to < 0 || to >= worn.length || open[to]) continue;
        rim++;
        own += Number((worn[to] as number) > 0.5);
      }
    if (own > rim * 0.7) for (const at of piece) worn[at] = Math.max(worn[at] as number, rest[at] as number);
  }
}
