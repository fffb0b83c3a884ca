import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { grow, pieces, soften } from '../../base/planes.ts';
import { apart, type Seen } from '../../base/seen.ts';
import { coloursOf } from '../colours.ts';
import type { Cut } from './cut.ts';

const longest = 320;

interface Worn {
  worn: Mask;
  tall: number;
}

function usualOf(colours: readonly Seen[], worn: Mask): Seen {
  const own = colours.filter((_, at) => (worn[at] as number) > 0.6);
  return [0, 1, 2].map((part) => {
    const sorted = Float32Array.from(own, (colour) => colour[part] as number).sort();
    return sorted[sorted.length >> 1] ?? 0;
  }) as Seen;
}

/** Seen from so far that the lines of a checked shirt are one colour. */
async function seenFromAfar(photo: Photo, w: number, h: number): Promise<{ small: Photo; colours: Seen[] }> {
  const small = await resize(photo, w, h);
  const { light, red, yellow } = coloursOf(small);
  const [l, r, y] = [light, red, yellow].map((plane) => soften(plane, w, h, 3)) as [Mask, Mask, Mask];
  return { small, colours: Array.from(l, (value, at): Seen => [value, r[at] as number, y[at] as number]) };
}

/** Gives what a mask has to somebody's garment, and takes it from another one. */
async function moveTo(taker: Mask, moved: Mask, small: Photo, photo: Photo, giver: Mask): Promise<void> {
  if (!moved.includes(1)) return;
  const share = await resizeMask(moved, small, photo.width, photo.height);
  for (let at = 0; at < share.length; at++) {
    const part = (giver[at] as number) * (share[at] as number);
    giver[at] = (giver[at] as number) - part;
    taker[at] = Math.min(1, (taker[at] as number) + part);
  }
}

/**
 * Above somebody's chin are no clothes of theirs, but the arms of whoever holds them from behind: those get them back, down to where
 * the cloth has another colour.
 */
export async function withOwnArms<Garment extends Worn & { cut: Cut }>(
  photo: Photo,
  garments: readonly Garment[],
): Promise<void> {
  const scale = longest / Math.max(photo.width, photo.height);
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const { small, colours } = await seenFromAfar(photo, w, h);
  const people = garments.map(({ tall, cut: { neck } }) => {
    const high = tall * scale;
    return { x: neck[0] * scale, chin: neck[1] * scale - high * 0.45, high };
  });
  for (const [from, { x, chin, high }] of people.entries()) {
    const giver = (garments[from] as Garment).worn;
    const mask = await resizeMask(giver, photo, w, h);
    const isAbove = (at: number) => (mask[at] as number) > 0.5 && at / w < chin && Math.abs((at % w) - x) < high * 1.6;
    const above = [...mask.keys()].filter(isAbove);
    if (above.length < high * high * 0.1) continue;
    const middle = above.reduce((sum, at) => sum + (at % w), 0) / above.length;
    const [to] = [...people.entries()]
      .filter(([, one]) => one.chin < chin - high * 0.5 && Math.abs(one.x - middle) < one.high * 1.6)
      .sort(([, a], [, b]) => Math.abs(a.x - middle) - Math.abs(b.x - middle));
    if (!to) continue;
    const isArm = Float32Array.from(mask, (_, at) => Number(isAbove(at)));
    const own = mask.map((value, at) => (at / w > chin + high ? value : 0));
    const [arm, cloth] = [usualOf(colours, isArm), usualOf(colours, own)];
    const isTold = apart(arm, cloth, 0.3) > 0.03;
    const near = mask.map((value, at) => {
      if (value < 0.3 || at / w > chin + high * 1.3) return 0;
      if (isArm[at]) return 1;
      const colour = colours[at] as Seen;
      return Number(isTold && apart(colour, arm, 0.3) < apart(colour, cloth, 0.3));
    });
    const moved = new Float32Array(w * h);
    for (const piece of pieces(Uint8Array.from(near), w))
      if (piece.some((at) => isArm[at])) for (const at of piece) moved[at] = 1;
    await moveTo((garments[to[0]] as Garment).worn, moved, small, photo, giver);
  }
}

/**
 * The garments of a group, after a look at who wears what: a piece of cloth that was taken for a neighbour's, or for something that
 * they hold, but has the colour of the garment that it touches, is a part of that. `others` is all of people that is neither
 * skin nor hair, `clothes` what they surely wear.
 */
export async function sortedOut<Garment extends Worn>(
  photo: Photo,
  garments: readonly Garment[],
  others: Mask,
  clothes = others,
): Promise<Garment[]> {
  const scale = longest / Math.max(photo.width, photo.height);
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const { small, colours } = await seenFromAfar(photo, w, h);
  const sorted = garments.map((garment) => ({ ...garment, worn: garment.worn.slice() }));
  const nobodys = others.map((value, at) =>
    Math.max(0, value - garments.reduce((sum, { worn }) => sum + (worn[at] as number), 0)),
  );
  const givers = [...sorted.map(({ worn }) => worn), nobodys];
  const masks = await Promise.all(givers.map((mask) => resizeMask(mask, photo, w, h)));
  const usual = masks.map((mask) => usualOf(colours, mask));
  const sure = await resizeMask(clothes, photo, w, h);
  for (const [to, { worn: taker, tall }] of sorted.entries()) {
    const own = masks[to] as Mask;
    const end = own.findLastIndex((value) => value > 0.5);
    for (const [from, mask] of masks.entries()) {
      if (from === to) continue;
      const isLeft = from === garments.length;
      const alike = new Uint8Array(w * h);
      // Trousers in the colour of a shirt begin where it ends, but the skirt of a dress may have been taken for a neighbour's.
      for (let at = 0; at < (isLeft ? end : w * h); at++) {
        if ((mask[at] as number) < 0.3) continue;
        const off = isLeft ? 0.2 : apart(colours[at] as Seen, usual[from] as Seen, 0.7);
        if (off > 0.14 && apart(colours[at] as Seen, usual[to] as Seen, 0.7) < off * 0.5) alike[at] = 1;
      }
      const moved = new Float32Array(w * h);
      const solid = soften(Float32Array.from(alike), w, h, 2).map((value) => (value > 0.6 ? 1 : 0));
      for (const piece of pieces(Uint8Array.from(solid), w)) {
        // Of an arm around somebody the hand lies before the sleeve.
        const isSleeve = isLeft && piece.filter((at) => (sure[at] as number) > 0.5).length > piece.length * 0.7;
        const reach = isSleeve ? Math.max(3, Math.round(tall * scale * 0.6)) : 3;
        const isBeside = piece.some((at) =>
          [reach, -reach, reach * w, -reach * w].some((step) => (own[at + step] ?? 0) > 0.5),
        );
        if (piece.length > (tall * scale) ** 2 * (isSleeve ? 0.012 : 0.05) && isBeside)
          for (const at of piece) for (const step of [0, 1, -1, w, -w]) moved[at + step] = 1;
      }
      // Left over, its rim would be seen as a seam.
      const whole = isLeft ? grow(moved, w, h, 3) : moved;
      await moveTo(taker, whole, small, photo, givers[from] as Mask);
    }
  }
  return sorted;
}

/**
 * Prints have the colours of a neighbour's clothes as well. Where garments meet, each place goes to the one that has most of what is
 * around it, or the seam between them would have teeth.
 */
export function withCalmSeams(garments: readonly Worn[], { width, height }: Photo): void {
  const near = garments.map(({ worn, tall }) => soften(worn, width, height, tall / 8));
  for (let at = 0; at < width * height; at++) {
    let [all, owner] = [0, 0];
    for (const [index, { worn }] of garments.entries()) {
      all += worn[at] as number;
      if ((near[index]?.[at] as number) > (near[owner]?.[at] as number)) owner = index;
    }
    if (all) for (const [index, { worn }] of garments.entries()) worn[at] = index === owner ? Math.min(1, all) : 0;
  }
}
