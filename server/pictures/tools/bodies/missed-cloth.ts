import { smooth } from '../../../art/kit/color.ts';
import { shrunk } from '../../../art/kit/scaled.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { lightness, pieces, soften } from '../../base/planes.ts';
import { apart, type Seen, seen, typical } from '../../base/seen.ts';

/**
 * Cloth that an outline of people has left out: beside a garment, in one of its colours, and nothing like the plain wall there.
 * `rest` is what surely is something else, such as hair and skin.
 */
export function withMissedCloth(photo: Photo, worn: Mask, people: Mask, rest: Mask, tall: number): Mask {
  const { data, width: w, height: h } = photo;
  const near = soften(worn, w, h, tall / 9);
  const close = soften(people, w, h, tall / 12);
  const wall = close.map((value) => (value < 0.002 ? 1 : 0));
  // Of the wall only its broad light and shade counts.
  const by = Math.max(1, Math.floor(tall / 16));
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const plane = new Float32Array(w * h);
  const spread = (amount: (at: number) => number) => {
    for (let at = 0; at < plane.length; at++) plane[at] = wall[at] ? amount(at) : 0;
    return soften(shrunk(plane, w, h, by), sw, sh, tall / 3 / by);
  };
  const weight = spread(() => 1);
  const behind = [0, 1, 2].map((part) => spread((at) => data[at * 3 + part] as number)) as [Mask, Mask, Mask];
  const squares = spread((at) => lightness(data, at * 3) ** 2);
  const some: Seen[] = [];
  for (let at = 0; at < worn.length; at += 7) if ((worn[at] as number) > 0.95) some.push(seen(data, at * 3));
  const cloths = typical(some, 9);
  const [found, isCloth] = [new Uint8Array(w * h), new Uint8Array(w * h)];
  for (let at = 0; at < found.length; at++) {
    if ((worn[at] as number) > 0.9 || (near[at] as number) < 0.04 || (rest[at] as number) > 0.3) continue;
    const cell = Math.floor(Math.floor(at / w) / by) * sw + Math.floor((at % w) / by);
    const all = weight[cell] as number;
    if (all < 0.01) continue;
    const wallHere = behind.map((colour) => (colour[cell] as number) / all);
    const uneven = Math.sqrt(Math.max(0, (squares[cell] as number) / all - lightness(wallHere, 0) ** 2));
    const own = seen(data, at * 3);
    if (uneven > 14 || apart(own, seen(wallHere, 0), 0.75) < 0.13) continue;
    found[at] = 1;
    isCloth[at] = Number(cloths.some((one) => apart(own, one, 0.5) < 0.07));
  }
  const whole = worn.slice();
  const solid = soften(new Float32Array(found), w, h, 1.2);
  for (const piece of pieces(found, w)) {
    if (piece.length < tall / 8 || piece.length > tall * tall * 0.2) continue;
    // Between two stripes there is a third colour.
    if (piece.filter((at) => isCloth[at]).length < piece.length * 0.3) continue;
    if (!piece.some((at) => [3, -3, 3 * w, -3 * w].some((step) => (worn[at + step] ?? 0) > 0.7))) continue;
    for (const at of piece) whole[at] = Math.max(whole[at] as number, smooth(0.2, 0.6, solid[at] as number));
  }
  return whole;
}
