import { smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { grow, pieces, soften } from '../../base/planes.ts';
import { apart, seen } from '../../base/seen.ts';

/** Narrow bays in a garment's outline, which go on in the very colour of the cloth beside them: there was never an edge. */
function baysOf({ data, width: w, height: h }: Photo, worn: Mask, tall: number): Mask {
  const reach = Math.max(2, Math.round(tall / 14));
  const wide = grow(worn, w, h, reach);
  const closed = grow(
    wide.map((value) => 1 - value),
    w,
    h,
    reach,
  );
  const bays = new Float32Array(worn.length);
  const isOpen = new Uint8Array(worn.map((value, at) => Number(value < 0.7 && (closed[at] as number) < 0.25)));
  const isCloth = (at: number) => {
    const own = seen(data, at * 3);
    return [1, -1, w, -w].some((way) => {
      for (let beside = at + way, step = 0; step <= reach * 2; step++, beside += way)
        if ((worn[beside] ?? 0) > 0.95) return apart(own, seen(data, (beside + 2 * way) * 3), 0.7) < 0.07;
      return false;
    });
  };
  for (const piece of pieces(isOpen, w))
    if (piece.length > reach && piece.filter(isCloth).length > piece.length * 0.3) for (const at of piece) bays[at] = 1;
  // Their own edges are soft.
  return bays.includes(1) ? grow(bays, w, h, 3) : bays;
}

/**
 * A garment with the small spots that were left out of it, though they look as the cloth around them does: a corner behind a seam,
 * a fold in the sun. `clothes` is all that the person wears, `outline` where they are.
 */
export function withSpots(photo: Photo, worn: Mask, clothes: Mask, outline: Mask, tall: number): Mask {
  const { data, width: w, height: h } = photo;
  const [weight, close] = [soften(worn, w, h, tall / 8), soften(worn, w, h, tall / 16)];
  const near = [0, 1, 2].map((part) => {
    const plane = worn.slice();
    for (let at = 0; at < plane.length; at++) plane[at] = (plane[at] as number) * (data[at * 3 + part] as number);
    return soften(plane, w, h, tall / 8);
  }) as [Mask, Mask, Mask];
  const bays = baysOf(photo, worn, tall);
  const colour = [0, 0, 0];
  const found = new Uint8Array(worn.length);
  const shares = new Float32Array(worn.length);
  for (let at = 0; at < worn.length; at++) {
    const around = weight[at] as number;
    if ((worn[at] as number) > 0.95 || around < 0.03) continue;
    // What no net takes for clothes has to lie in the midst of them.
    const own = Math.min(clothes[at] as number, outline[at] as number);
    const pool = Math.max(own, smooth(0.5, 0.65, close[at] as number));
    if ((bays[at] as number) > 0.1 && around > 0.25) {
      shares[at] = bays[at] as number;
      found[at] = 1;
      continue;
    }
    if (pool < 0.1) continue;
    for (let part = 0; part < 3; part++) colour[part] = ((near[part] as Mask)[at] as number) / around;
    const [here, cloth] = [seen(data, at * 3), seen(colour, 0)];
    const [rich, usual] = [Math.hypot(here[1], here[2]), Math.hypot(cloth[1], cloth[2])];
    // In the sun a rich colour is another one, but its hue stays.
    const isSame = Math.min(rich, usual) > 0.08 && here[1] * cloth[1] + here[2] * cloth[2] > 0.9 * rich * usual;
    const off = isSame ? 0 : apart(here, cloth, 0.35);
    const inside = own * smooth(0.5, 0.65, close[at] as number);
    const share = Math.max(inside, pool * smooth(0.07 + 0.07 * own, 0.05 + 0.04 * own, off));
    if (share < 0.1) continue;
    shares[at] = share;
    found[at] = 1;
  }
  const whole = worn.slice();
  // What is larger was left out for a reason.
  for (const piece of pieces(found, w))
    if (piece.length < tall * tall * 0.05)
      for (const at of piece) whole[at] = Math.max(whole[at] as number, shares[at] as number);
  return whole;
}

/**
 * Above the chin and below the hips, a garment's outline may have a fringe of what lies beside hair and legs: nothing solid of it is
 * near there.
 */
export function withoutFringe(
  worn: Mask,
  { width: w, height: h }: Photo,
  [chin, hips]: readonly [number, number],
  tall: number,
): Mask {
  const solid = soften(worn, w, h, tall / 12).map((value) => (value > 0.6 ? 1 : 0));
  const near = soften(solid, w, h, tall / 3);
  const [from, to] = [Math.floor(chin) * w, Math.floor(hips) * w];
  return worn.map((value, at) => (at > from && at < to ? value : value * smooth(0.005, 0.03, near[at] as number)));
}
