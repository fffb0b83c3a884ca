import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { colourPlane, soften } from '../base/planes.ts';

/** How much is added above, in heights of the selfie. */
const room = 0.5;
/** The outermost pixels of a cut are often pale. */
const first = 3;

type Planes = readonly [Mask, Mask, Mask];

/** The colours of a part alone, smoothed; where it isn't near, its usual ones. */
function smoothed(photo: Photo, weight: Mask, radius: number): Planes {
  const { width: w, height: h } = photo;
  const near = soften(weight, w, h, radius);
  const sum = (plane: Mask) => plane.reduce((all, value) => all + value, 0);
  const all = sum(weight);
  return [0, 1, 2].map((part) => {
    const own = colourPlane(photo, part).map((value, at) => value * (weight[at] as number));
    const usual = (0.01 * sum(own)) / all;
    return soften(own, w, h, radius).map((value, at) => (value + usual) / ((near[at] as number) + 0.01));
  }) as unknown as Planes;
}

/** From where to where somebody is in a row of the selfie. */
function spanAt(mask: Mask, w: number, y: number) {
  const row = mask.subarray(y * w, (y + 1) * w);
  return [row.findIndex((value) => value > 0.5), row.findLastIndex((value) => value > 0.5)] as const;
}

/** The head's form above the brows. */
function domeOf(mask: Mask, w: number, face: Face) {
  const [[, forehead], [, brow]] = [face.points[10] as Point, face.points[105] as Point];
  const tall = face.bottom - face.top;
  const [from, to] = spanAt(mask, w, first);
  let [left, right] = [from, to];
  for (let y = first; y < brow; y += 3) {
    const [a, b] = spanAt(mask, w, y);
    [left, right] = [Math.min(left, a), Math.max(right, b)];
  }
  /** Only the top of the head is missing: a shallow arc closes it. */
  const isNearlyWhole = to - from < (right - left) * 0.8;
  const rise = isNearlyWhole ? (to - from) * 0.12 : Math.max(tall * 0.44 - (forehead - first), (to - from) * 0.16);
  const [middle, half] = [(left + right) / 2, (right - left) / 2 + 2];
  const share = (y: number) => Math.max(0, 1 - Math.max(0, (brow - y) / (brow - first + rise)) ** 2.4) ** (1 / 2.4);
  const cut = {
    middle: (from + to) / 2,
    half: isNearlyWhole ? (to - from) / 2 : Math.min(half * share(first), (to - from) / 2),
  };
  /** The middle of a row, and how far the head reaches from there. */
  const at = (y: number) =>
    y >= first
      ? { middle, half: half * (isNearlyWhole ? 2 : share(y)) }
      : {
          ...cut,
          half: cut.half * (isNearlyWhole ? Math.sqrt(Math.max(0, 1 - (first - y) / rise)) : share(y) / share(first)),
        };
  return { brow, rise, from, to, cut, at };
}

/** How many rows below the cut are hair, for most of the head. */
function depthOf(hair: Mask, w: number, { brow, cut }: ReturnType<typeof domeOf>): number {
  const depths = Array.from({ length: 15 }, (_, at) => {
    const x = Math.round(cut.middle + (at - 7) * cut.half * 0.12);
    let y = first;
    while (y < brow && (hair[y * w + x] as number) > 0.7) y++;
    return y - first;
  });
  return depths.sort((a, b) => a - b)[5] as number;
}

/**
 * Closes a head whose crown the selfie has cut off. The colours of the hair run on from the cut and come together above,
 * and its fine strands with them, drawn out.
 */
export function withCrown(photo: Photo, mask: Mask, parts: Mask, face: Face) {
  const { width: w, height: h } = photo;
  const added = Math.round(h * room);
  const [data, whole] = [new Uint8ClampedArray(w * (h + added) * 3), new Float32Array(w * (h + added))];
  data.set(photo.data, added * w * 3);
  whole.set(mask, added * w);
  const out = { photo: { data, width: w, height: h + added }, mask: whole, added, isBare: false };
  const tall = face.bottom - face.top;
  const dome = domeOf(mask, w, face);
  const { brow, rise, from, to, cut } = dome;
  if (brow <= first || to - from < (face.right - face.left) * 0.2) return out;

  // Where hair shines it may have been taken for skin.
  const hair = soften(parts, w, h, tall / 7).map((value) => smooth(0.35, 0.6, value));
  const isBald = hair.subarray(first * w, (first + 1) * w).reduce((sum, value) => sum + value, 0) < (to - from) * 0.4;
  const cover = isBald ? mask : hair;
  const [strands, even] = [smoothed(photo, cover, tall / 28), smoothed(photo, cover, tall / 6)];
  const deep = depthOf(hair, w, dome);
  const depth = Math.max(tall * 0.03, deep * 0.85);
  out.isBare = isBald || deep < tall * 0.05;
  for (let y = -added; y < brow; y++) {
    const { middle, half } = dome.at(y);
    const above = Math.max(0, first - y);
    const up = above / rise;
    const drawnFrom = Math.round(first + depth * (1 - Math.exp(-above / depth))) * w;
    /** Where the selfie ends on the forehead, hair begins softly. */
    const hairline = isBald ? 0 : smooth(first + tall * 0.14, first, y);
    for (let x = 0; x < w; x++) {
      const at = (y + added) * w + x;
      const aside = Math.abs(x - middle) / half;
      const inside = half < 2 ? 0 : smooth(half + 1.5, half - 1.5, Math.abs(x - middle));
      whole[at] = y >= first ? (whole[at] as number) * inside : inside;
      const share = y < first ? 1 : hairline * (1 - (hair[y * w + x] as number));
      if (share * inside === 0) continue;
      const strand = Math.round(clamp(cut.middle + ((x - middle) * cut.half) / half, from + 4, to - 4));
      const [root, fine] = [(first + 2) * w + strand, drawnFrom + strand];
      const shine = 0.22 * Math.exp(-(((up - 0.4) / 0.2) ** 2)) * smooth(1, 0.3, aside);
      const light = 1 + shine - 0.3 * smooth(0.6, 1, aside) - 0.3 * up ** 3;
      for (let part = 0; part < 3; part++) {
        const [sharp, soft] = [strands[part] as Mask, even[part] as Mask];
        const base = (soft[root] as number) + ((sharp[root] as number) - (soft[root] as number)) * (1 - up) ** 3;
        const detail = (photo.data[fine * 3 + part] as number) / 255 - (sharp[fine] as number);
        const made = (base + detail * (hair[fine] as number)) * light * 255;
        data[at * 3 + part] = made * share + (data[at * 3 + part] as number) * (1 - share);
      }
    }
  }
  return out;
}
