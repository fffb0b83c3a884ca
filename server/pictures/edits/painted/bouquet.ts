/*
 * Measures the light on a face and blends drawn flowers into the photo under that same light. What
 * `lightOn` finds is handed to `lay` for each flower around that face. `lay` writes straight into
 * the pixels it is given, so its caller has to pass a copy, and a flower laid later covers the
 * earlier ones. The bunches supply the plants and colours the stems are made of.
 */
import { clamp } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';
import { type Seen, seen, shown } from '../../base/seen.ts';
import type { Grown, Plant } from './blossoms.ts';

/** Which flowers go together. The first ones are the large ones. */
export interface Bunch {
  /**
   * Matched with `colours` by index. Wreaths and clusters read the indexes 0 to 2 of both, so each
   * list needs three entries.
   */
  plants: readonly Plant[];
  colours: readonly Seen[];
  small: Seen;
}
export const white: Seen = [0.955, 0.004, 0.014];
export const bunches: readonly [Bunch, Bunch, Bunch, Bunch] = [
  {
    plants: ['rose', 'anemone', 'rose'],
    colours: [
      [0.79, 0.085, 0.03],
      [0.93, 0.018, 0.03],
      [0.7, 0.12, 0.045],
    ],
    small: white,
  },
  {
    plants: ['rose', 'rose', 'daisy'],
    colours: [[0.93, 0.012, 0.035], [0.84, 0.06, 0.055], white],
    small: [0.86, 0.045, 0.04],
  },
  { plants: ['daisy', 'daisy', 'anemone'], colours: [white, white, [0.9, 0.03, 0.02]], small: [0.9, 0.01, 0.07] },
  {
    plants: ['anemone', 'rose', 'anemone'],
    colours: [
      [0.74, 0.06, -0.075],
      [0.93, 0.018, 0.01],
      [0.82, 0.07, -0.02],
    ],
    small: white,
  },
];

/** A flower on its way into the hair. `right` and `down` say which way it looks, in shares. */
export interface Stem {
  plant: Plant;
  colour: Seen;
  x: number;
  y: number;
  across: number;
  right: number;
  down: number;
  spin: number;
}

/** The light on a face, which falls on the flowers beside it as well. */
interface Lit {
  /**
   * A factor on a flower's lightness, while `red` and `yellow` are added in proportion to that
   * lightness, so dark petals take on less of a tint.
   */
  level: number;
  red: number;
  yellow: number;
  isFromRight: boolean;
}

export function lightOn({ data, width, height }: Photo, { left, right, top, bottom }: Face): Lit {
  const found: Seen[] = [];
  let side = 0;
  // A face 400 pixels high is read at every 10th pixel. At least 1, or the loops would never move
  // on for a tiny face.
  const step = Math.max(1, Math.round((bottom - top) / 40));
  for (let y = Math.max(0, Math.round(top)); y < Math.min(height, bottom); y += step)
    for (let x = Math.max(0, Math.round(left)); x < Math.min(width, right); x += step) {
      const across = (2 * x - left - right) / (right - left);
      if (Math.hypot(across, (2 * y - top - bottom) / (bottom - top)) > 0.85) continue;
      const own = seen(data, (y * width + x) * 3);
      found.push(own);
      side += own[0] * Math.sign(across);
    }
  // The lightest third stands for lit skin, so shadows, brows and beards count for little. With no
  // samples the means are 0 and the level ends at its lower bound of 0.6.
  const bright = found.sort((a, b) => b[0] - a[0]).slice(0, Math.ceil(found.length / 3));
  const mean = (part: 0 | 1 | 2) => bright.reduce((sum, own) => sum + own[part], 0) / Math.max(1, bright.length);
  return {
    // Dark skin in good light is no dark photo.
    level: clamp(0.55 + mean(0) * 0.6, 0.6, 1.02),
    red: clamp((mean(1) - 0.045) * 0.6, -0.06, 0.08),
    yellow: clamp((mean(2) - 0.05) * 0.6, -0.08, 0.06),
    isFromRight: side > 0,
  };
}

/** Lays a flower onto a photo, with its shadow on what lies below it. */
export function lay({ data, width, height }: Photo, flower: Grown, stem: Stem, lit: Lit, isGrey: boolean): void {
  const { side, cover } = flower;
  const shade = soften(cover, side, side, stem.across * 0.05);
  const [left, top] = [Math.round(stem.x - side / 2), Math.round(stem.y - side / 2)];
  const dx = Math.round(stem.across * (lit.isFromRight ? -0.05 : 0.05));
  const dy = Math.round(stem.across * 0.08);
  const depth = stem.plant === 'leaf' ? 0.35 : 0.55;
  for (let v = 0; v < side; v++) {
    const y = top + v;
    if (y < 0 || y >= height) continue;
    for (let u = 0; u < side; u++) {
      const x = left + u;
      if (x < 0 || x >= width) continue;
      // Light from the right mirrors the flower. `withFlowers` turns the signs of `right` and
      // `spin` beforehand, so that it still looks the intended way after this.
      const at = v * side + (lit.isFromRight ? side - 1 - u : u);
      const own = cover[at] as number;
      const [su, sv] = [u - dx, v - dy];
      const isIn = su >= 0 && sv >= 0 && su < side && sv < side;
      const thrown = isIn ? (shade[sv * side + (lit.isFromRight ? side - 1 - su : su)] as number) : 0;
      if (own === 0 && thrown < 0.01) continue;
      const to = (y * width + x) * 3;
      let colour: readonly number[] = [0, 0, 0];
      if (own) {
        const [light, red, yellow] = seen(flower.data, at * 3);
        colour = shown([light * lit.level, red + lit.red * light, yellow + lit.yellow * light]);
        if (isGrey) colour = Array<number>(3).fill(lightness(colour, 0));
      }
      // Only what the flower leaves uncovered gets darker. With a depth of 0.55, a shadow of 0.5
      // and no petal, a pixel keeps 0.725 of its value.
      const dark = 1 - depth * thrown;
      for (let part = 0; part < 3; part++)
        data[to + part] = (data[to + part] as number) * dark * (1 - own) + (colour[part] as number) * own;
    }
  }
}

/** The colours of a bunch, if one was named. */
export const inColour = (bunch: Bunch, named?: Seen): Bunch =>
  named
    ? {
        ...bunch,
        colours: [named, [Math.min(0.95, named[0] + 0.1), named[1] * 0.7, named[2] * 0.7], named],
        small: white,
      }
    : bunch;

export interface Style {
  /**
   * Picks the bunch and seeds the arrangement, so the same number gives the same flowers again.
   */
  turn: number;
  /** If one was named. */
  colour?: Seen | undefined;
  isGrey?: boolean;
}
