import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { grow, pieces, soften } from '../../base/planes.ts';
import { apart, type Seen } from '../../base/seen.ts';
import { coloursOf } from '../colours.ts';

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
 * The garments of a group, after a look at who wears what: a piece of cloth that was taken for a neighbour's, or for something that
 * they hold, but has the colour of the garment that it touches, is a part of that. `others` is all of people that is neither
 * skin nor hair.
 */
export async function sortedOut(photo: Photo, garments: readonly Worn[], others: Mask): Promise<Worn[]> {
  const scale = longest / Math.max(photo.width, photo.height);
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const small = await resize(photo, w, h);
  // Seen from so far that the lines of a checked shirt are one colour.
  const { light, red, yellow } = coloursOf(small);
  const [l, r, y] = [light, red, yellow].map((plane) => soften(plane, w, h, 3)) as [Mask, Mask, Mask];
  const colours = Array.from(l, (value, at): Seen => [value, r[at] as number, y[at] as number]);
  const sorted = garments.map(({ worn, tall }) => ({ worn: worn.slice(), tall }));
  const nobodys = others.map((value, at) =>
    Math.max(0, value - garments.reduce((sum, { worn }) => sum + (worn[at] as number), 0)),
  );
  const givers = [...sorted.map(({ worn }) => worn), nobodys];
  const masks = await Promise.all(givers.map((mask) => resizeMask(mask, photo, w, h)));
  const usual = masks.map((mask) => usualOf(colours, mask));
  for (const [to, { worn: taker, tall }] of sorted.entries()) {
    const own = masks[to] as Mask;
    const end = own.findLastIndex((value) => value > 0.5);
    for (const [from, mask] of masks.entries()) {
      if (from === to) continue;
      const isLeft = from === garments.length;
      const alike = new Uint8Array(w * h);
      // Trousers in the colour of a shirt begin where it ends.
      for (let at = 0; at < end; at++) {
        if ((mask[at] as number) < 0.3) continue;
        const off = isLeft ? 0.2 : apart(colours[at] as Seen, usual[from] as Seen, 0.7);
        if (off > 0.14 && apart(colours[at] as Seen, usual[to] as Seen, 0.7) < off * 0.5) alike[at] = 1;
      }
      const moved = new Float32Array(w * h);
      const solid = soften(Float32Array.from(alike), w, h, 2).map((value) => (value > 0.6 ? 1 : 0));
      for (const piece of pieces(Uint8Array.from(solid), w)) {
        const isBeside = piece.some((at) => [3, -3, 3 * w, -3 * w].some((step) => (own[at + step] ?? 0) > 0.5));
        if (piece.length > (tall * scale) ** 2 * 0.05 && isBeside)
          for (const at of piece) for (const step of [0, 1, -1, w, -w]) moved[at + step] = 1;
      }
      // Left over, its rim would be seen as a seam.
      const whole = isLeft ? grow(moved, w, h, 3) : moved;
      await moveTo(taker, whole, small, photo, givers[from] as Mask);
    }
  }
  return sorted;
}
