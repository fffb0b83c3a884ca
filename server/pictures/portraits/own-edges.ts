import { clamp, smooth } from '../../art/kit/color.ts';
import type { Picture } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { type Light, relit } from '../places/light.ts';
import type { Sitter } from './sitter.ts';

/** How much what is near somebody differs from what is around it, on an average, where that is too much. */
const busy = 0.12;

/** The colours of all that `share` covers, going on beyond it. */
function goingOn({ width, height, data }: Photo, share: Mask): readonly [Mask, Mask, Mask] {
  const open = share.map((cover) => cover ** 3 + 1e-5);
  const reach = width / 22;
  const all = soften(open, width, height, reach);
  const plane = new Float32Array(share.length);
  return [0, 1, 2].map((part) => {
    for (let at = 0; at < plane.length; at++) plane[at] = (open[at] as number) * (data[at * 3 + part] as number);
    const sums = soften(plane, width, height, reach);
    for (let at = 0; at < sums.length; at++) sums[at] = (sums[at] as number) / (all[at] as number);
    return sums;
  }) as [Mask, Mask, Mask];
}

/** A selfie in another light, with all that is behind somebody out of focus. */
export interface Lit {
  picture: Picture;
  people: People;
  /** How much of each pixel nobody covers. */
  open: Mask;
  /** How much of its light comes from behind them: more than that where a wall is lighter than hair. */
  behind: Mask;
  /** How bright it is there on an average, from 0 to 1. */
  level: number;
  /** With leaves or blinds there, colours tell nothing. */
  isBusy: boolean;
}

/** Hairs hang together with somebody: what doesn't is a pattern of the wall in the colours of their clothes. */
function withoutSpecks(open: Mask, mask: Mask, width: number): void {
  const closed = Uint8Array.from(open, (free) => Number(free < 0.8));
  for (const piece of pieces(closed, width))
    if (!piece.some((at) => (mask[at] as number) > 0.6)) for (const at of piece) open[at] = 1;
}

/**
 * Tells at somebody's edges how much of each pixel is theirs, by its place between their colours and those of the wall. So single hairs stay
 * that no outline holds, and where both are alike, nothing changes abruptly.
 */
export function litWhole({ whole, cut }: Sitter, light: Light): Lit {
  const { photo, mask, faces } = whole;
  const { width, height, data } = photo;
  const [{ top, bottom }] = faces as [Face];
  const near = soften(mask, width, height, (bottom - top) / 7);
  const room = goingOn(
    photo,
    mask.map((cover) => 1 - cover),
  );
  const person = goingOn(photo, mask);
  const out = new Uint8ClampedArray(data.length);
  const [open, paler] = [new Float32Array(mask.length), new Float32Array(mask.length)];
  let [sum, count] = [0, 1e-3];
  let [unlike, beside] = [0, 1e-3];
  for (let at = 0; at < mask.length; at++) {
    const cover = mask[at] as number;
    const body = smooth(0.6, 0.97, cover);
    const kept = smooth(0.01, 0.4, near[at] as number);
    let [apart, along, wall, own] = [400, 400 * cover, 0, 1];
    for (let part = 0; part < 3; part++) {
      const far = (room[part] as Mask)[at] as number;
      const here = data[at * 3 + part] as number;
      const step = ((person[part] as Mask)[at] as number) - far;
      apart += step * step;
      along += step * (here - far);
      wall += far;
      own += here;
      out[at * 3 + part] = (far + (here - far) * kept) * (1 - body) + (cut.photo.data[at * 3 + part] as number) * body;
    }
    open[at] = (1 - body) * Math.max(smooth(0.95, 0.25, along / apart), smooth(0.42, 0.18, near[at] as number));
    paler[at] = wall / own;
    if (cover < 0.02 && (near[at] as number) > 0.05) {
      unlike += Math.abs(own - wall) / (wall + 60);
      beside++;
    }
    sum += (1 - cover) * (wall / 765) ** 2.2;
    count += 1 - cover;
  }
  withoutSpecks(open, mask, width);
  const behind = open.map((free, at) =>
    Math.min(1 - smooth(0.6, 0.97, mask[at] as number), free * (paler[at] as number)),
  );
  const all = { photo: { width, height, data: out }, mask: mask.slice().fill(1), faces };
  return {
    picture: relit(all, light, 0.97),
    people: cut,
    open: soften(open, width, height, width / 900),
    behind: soften(behind, width, height, width / 900),
    level: clamp(sum / count, 0.02, 1),
    isBusy: unlike / beside > busy,
  };
}

/** Another place behind somebody. */
export function before(place: Picture, { picture, open, behind }: Lit): Picture {
  const [to, from] = [place.data, picture.data];
  for (let at = 0; at < open.length; at++)
    for (let part = at * 4; part < at * 4 + 3; part++)
      to[part] = (to[part] as number) * (open[at] as number) + (from[part] as number) * (1 - (behind[at] as number));
  return place;
}
