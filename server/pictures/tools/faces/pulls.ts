import { clamp, smooth } from '../../../art/kit/color.ts';
import { rings } from '../../base/mesh.ts';
import type { Parting } from './parted-lips.ts';
import type { Pull } from './rubber.ts';
import type { Spot, Upright } from './upright.ts';

/** All sizes are in distances of the eyes' outer corners. */
export interface Mimic {
  /** How far the corners of the mouth lie above its middle, at least or at most: 0 is level. */
  smile?: readonly [least: number, most: number];
  /** How much farther the corners rise, whatever they do already. */
  lift?: number;
  /** How wide the mouth is, at least and at most. */
  wide: readonly [least: number, most: number];
  /** How thick lips are, in times of now. */
  lips?: number;
  /** How far the lower lip and the chin fall. */
  jaw?: number;
  /** How far cheeks and lower lids rise. */
  cheeks?: number;
  /** How far the brows rise, and how far their inner ends come together. */
  brows?: number;
  frown?: number;
  /** How open the eyes are, in times of now. */
  eyes: number;
  /** From the upper lid, 0, to the lower one, 1: where they would meet. */
  meet?: number;
  /** Whether the mouth is closed. */
  closed?: true;
  /** Whether the eyes are closed. */
  asleep?: true;
  /** How much farther a mouth opens that shows its teeth already. */
  laugh?: number;
  /** How closed lips part. */
  parted?: Parting;
}

export const lids = [
  {
    upper: [33, 246, 161, 160, 159, 158, 157, 173, 133],
    lower: [33, 7, 163, 144, 145, 153, 154, 155, 133],
    crease: [247, 30, 29, 27, 28, 56, 190],
  },
  {
    upper: [362, 398, 384, 385, 386, 387, 388, 466, 263],
    lower: [362, 382, 381, 380, 374, 373, 390, 249, 263],
    crease: [414, 286, 258, 257, 259, 260, 467],
  },
] as const;
const jaw = [58, 172, 136, 150, 149, 176, 148, 152, 377, 400, 378, 379, 365, 397, 288];
const still = [
  1, 2, 4, 5, 6, 168, 197, 195, 98, 327, 64, 294, 48, 278, 10, 109, 338, 67, 297, 54, 284, 127, 356, 234, 454, 93, 323,
  132, 361,
];
/** Brows take the forehead along: half of the way up it moves half as far. */
const forehead = [9, 151, 108, 337, 69, 299, 104, 333, 68, 298] as const;

export interface PointPull extends Pull {
  point: number;
}

/** What lids, brows, cheeks and lips do. Lips and what can be seen between them go together. */
export function pullsIn({ points, back }: Upright, wanted: Mimic): PointPull[] {
  const { lift = 0, cheeks = 0, frown = 0, brows = 0, eyes, meet = 0.5, lips = 1, jaw: fall = 0 } = wanted;
  const at = (point: number) => points[point] as Spot;
  const moved = (point: number, across: number, down: number, away = 0): PointPull => {
    const [u, v, w] = at(point);
    return { point, from: back([u, v, w]), to: back([u + across, v + down, w + away]) };
  };
  const lidPulls = lids.flatMap(({ upper, lower, crease }) => {
    const tall = at(lower[4])[1] - at(upper[4])[1];
    const middle = (at(upper[0])[0] + at(upper[8])[0]) / 2;
    const ring = (line: readonly number[]) =>
      line.map((point, place) => {
        const [top, bottom] = [at(upper[place] as number)[1], at(lower[place] as number)[1]];
        const by = (at(point)[1] - top - (bottom - top) * meet) * (eyes - 1);
        // Eyes that only get taller are those of a doll.
        return moved(point, (at(point)[0] - middle) * Math.max(0, eyes - 1) * 0.3, by);
      });
    return [...ring(upper), ...ring(lower), ...crease.map((point) => moved(point, 0, (1 - eyes) * tall * 0.6))];
  });
  const browPulls = rings.brows.flatMap((brow, eye) =>
    brow.map((point) => {
      const inner = smooth(0.5, 0.1, Math.abs(at(point)[0])) * frown;
      return moved(point, eye ? -inner * 0.35 : inner * 0.35, inner * 0.4 - brows);
    }),
  );
  const [left, right] = [at(61), at(291)];
  const [middle, lower] = [(left[0] + right[0]) / 2, (at(13)[1] + at(14)[1]) / 2];
  const smile = lower - (left[1] + right[1]) / 2;
  const [least, most] = wanted.smile ?? [-1, 1];
  const aim = clamp(smile + lift, least, most);
  const now = right[0] - left[0];
  // Pulled farther, or pushed together, lips are rubber.
  const [narrowest, widest] = [wanted.parted ? 0.76 : 0.84, wanted.parted || lift ? 1.2 : 1.08];
  const wider = clamp(clamp(now, ...wanted.wide) / now, narrowest, widest) - 1;
  const lipPulls = [...rings.lips, ...rings.mouth].map((point) => {
    const [x, y] = at(point);
    const out = clamp((2 * Math.abs(x - middle)) / now);
    const corner = x < middle ? left : right;
    // Both corners come to lie equally high.
    const rise = corner[1] - (lower - aim);
    const thinner = (y - lower) * (lips - 1) * (1 - out);
    const hang = y > lower && !wanted.parted ? fall * (1 - out ** 2) : 0;
    return moved(
      point,
      (x - middle) * wider,
      thinner + hang - rise * (out ** 1.8 - 0.15),
      Math.max(0, wider) * 0.1 * out,
    );
  });
  return [
    ...still.map((point) => moved(point, 0, 0)),
    ...forehead.map((point, place) => moved(point, 0, brows * (place ? -0.5 : -0.8))),
    ...lidPulls,
    ...browPulls,
    ...lipPulls,
    ...jaw.map((point) => moved(point, 0, fall * smooth(0.35, 0, Math.abs(at(point)[0])))),
    ...[205, 425, 50, 280, 101, 330].map((point) => moved(point, 0, -cheeks)),
  ];
}
