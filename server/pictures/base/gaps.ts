import { smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import type { Mask, Photo } from './photo.ts';
import { lightness, pieces, soften } from './planes.ts';

/** A gap of this share of a head's height squared is large enough for a place to be recognised in it. */
const [largest, tiny] = [0.14, 0.01];

/** Whether a gap lies in hair that is nearly black. */
function isInBlack({ data, width }: Photo, mask: Mask, gap: readonly number[]): boolean {
  let [light, all] = [0, 0];
  for (const at of gap)
    for (const step of [-4, 4, -4 * width, 4 * width]) {
      if ((mask[at + step] ?? 0) < 0.9) continue;
      light += lightness(data, (at + step) * 3);
      all++;
    }
  return light < all * 50;
}

/**
 * People without the small gaps between a head and who stands beside it. A new place in them would be a glowing ear-muff, the old one a
 * scrap: they get the dark colours around them, as if they were in the shade.
 */
export function withoutSmallGaps(photo: Photo, mask: Mask, faces: readonly Face[]): { photo: Photo; mask: Mask } {
  const isAlone = faces.length < 2;
  const { width, height } = photo;
  const gaps = new Float32Array(mask.length);
  let tallest = 0;
  const open = new Uint8Array(mask.length);
  for (let at = 0; at < open.length; at++) if ((mask[at] as number) < 0.6) open[at] = 1;
  for (const piece of pieces(open, width)) {
    if (piece.length < 4 || piece.length > mask.length * 0.02) continue;
    let [x, y, isOpen] = [0, 0, false];
    for (const at of piece) {
      const [u, v] = [at % width, Math.floor(at / width)];
      x += u / piece.length;
      y += v / piece.length;
      if (!u || !v || u === width - 1 || v === height - 1) isOpen = true;
    }
    const head = faces.find(({ left, right, top, bottom }) => {
      const tall = bottom - top;
      const isNear = Math.hypot(x - (left + right) / 2, y - top - tall * 0.55) < tall * 1.2;
      // Of somebody alone they are gaps between locks, but a tiny one in black hair above a forehead is a hole in a head.
      return isAlone
        ? isNear && y < top && piece.length < tall * tall * tiny && isInBlack(photo, mask, piece)
        : isNear && piece.length < tall * tall * largest;
    });
    if (isOpen || !head) continue;
    tallest = Math.max(tallest, head.bottom - head.top);
    for (const at of piece) gaps[at] = 1;
  }
  if (!tallest) return { photo, mask };
  const near = soften(gaps, width, height, Math.max(1.5, tallest / 35));
  const closed = near.map((value) => smooth(0.02, 0.3, value));
  const dark = mask.map((cover, at) =>
    closed[at] || cover < 0.9 ? 0 : (20 / (20 + lightness(photo.data, at * 3))) ** 2,
  );
  const far = Math.max(3, tallest / 6);
  const weight = soften(dark, width, height, far);
  const data = photo.data.slice();
  for (let part = 0; part < 3; part++) {
    const around = soften(
      dark.map((value, at) => value * (data[at * 3 + part] as number)),
      width,
      height,
      far,
    );
    for (let at = 0; at < mask.length; at++) {
      const share = closed[at] as number;
      if (!share || (weight[at] as number) < 1e-5) continue;
      const to = at * 3 + part;
      data[to] = (data[to] as number) * (1 - share) + ((around[at] as number) / (weight[at] as number)) * share;
    }
  }
  return { photo: { ...photo, data }, mask: mask.map((cover, at) => Math.max(cover, closed[at] as number)) };
}
