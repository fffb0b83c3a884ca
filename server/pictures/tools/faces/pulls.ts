import { clamp, smooth } from '../../../art/kit/color.ts';
import { rings } from '../../base/mesh.ts';
import { type Gladder, gladder } from './gladness.ts';
import type { Parting } from './parted-lips.ts';
import type { Pull } from './rubber.ts';
import type { Spot, Upright } from './upright.ts';

/** All sizes are in distances of the eyes' outer corners. */
export interface Mimic {
  /** How glad mouth and cheeks get: 0 is calm, 1 a clear smile. */
  glad: number;
  /** How much gladder they get, at least and at most. */
  by: readonly [least: number, most: number];
  /** The least where lips were closed already: a wide mouth isn't a laugh. */
  leastClosed?: number;
  /** Whether a smile is what is wanted. */
  smiles?: true;
  /** How far the brows rise, and how far their inner ends come together. */
  brows?: number;
  frown?: number;
  /** How open the eyes are, in times of now. */
  eyes: number;
  /** From the upper lid, 0, to the lower one, 1: where they would meet. */
  meet?: number;
  /** Whether the upper lids sink a little. */
  relaxed?: true;
  /** How closed lips part, and how far the chin falls with them. */
  parted?: Parting;
  jaw?: number;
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
export function pullsIn(face: Upright, wanted: Mimic, mouth: Gladder): PointPull[] {
  const { points, back } = face;
  const { frown = 0, brows = 0, meet = 0.5, jaw: fall = 0 } = wanted;
  const at = (point: number) => points[point] as Spot;
  const moved = (point: number, across: number, down: number, away = 0): PointPull => {
    const [u, v, w] = at(point);
    return { point, from: back([u, v, w]), to: back([u + across, v + down, w + away]) };
  };
  const opens = lids.map(({ upper, lower }) => at(lower[4])[1] - at(upper[4])[1]);
  const lidPulls = lids.flatMap(({ upper, lower, crease }, eye) => {
    const tall = opens[eye] as number;
    // Who winks or lifts a brow opens both.
    const eyes = wanted.eyes > 1 ? wanted.eyes * clamp(Math.max(...opens) / Math.max(1e-3, tall), 1, 1.6) : wanted.eyes;
    const middle = (at(upper[0])[0] + at(upper[8])[0]) / 2;
    const ring = (line: readonly number[]) =>
      line.map((point, place) => {
        const [top, bottom] = [at(upper[place] as number)[1], at(lower[place] as number)[1]];
        const by = (at(point)[1] - top - (bottom - top) * meet) * (eyes - 1);
        // Eyes that only get taller are those of a doll.
        return moved(point, (at(point)[0] - middle) * Math.max(0, eyes - 1) * 0.7, by);
      });
    return [...ring(upper), ...ring(lower), ...crease.map((point) => moved(point, 0, (1 - eyes) * tall * 0.6))];
  });
  const browPulls = rings.brows.flatMap((brow, eye) =>
    brow.map((point) => {
      const near = smooth(0.5, 0.1, Math.abs(at(point)[0]));
      const inner = near * frown;
      // Brows that rise most at their inner ends tell pain, and at their outer ones a witch.
      return moved(point, eye ? -inner * 0.35 : inner * 0.35, inner * 0.4 - brows * (1 - 0.1 * near));
    }),
  );
  const mouthPulls = gladder(face, mouth);
  const moves = new Set(mouthPulls.map(({ point }) => point));
  const others = [
    ...still.map((point) => moved(point, 0, 0)),
    ...forehead.map((point, place) => moved(point, 0, brows * (place ? -0.5 : -0.8))),
    ...lidPulls,
    ...browPulls,
    ...jaw.map((point) => moved(point, 0, fall * smooth(0.35, 0, Math.abs(at(point)[0])))),
  ];
  return [...mouthPulls, ...others.filter(({ point }) => !moves.has(point))];
}
