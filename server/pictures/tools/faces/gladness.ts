import { clamp } from '../../../art/kit/color.ts';
import type { PointPull } from './pulls.ts';
import type { Spot, Upright } from './upright.ts';

// Measured as the average of a hundred faces that look calm or smile, with the lips as far open. Half of what the mesh says about
// the depth: it has whole faces flatter when they smile.

type Move = readonly [left: number, right: number, across: number, down: number, away: number];

/** How a face moves from a calm look to a clear smile: a point on the picture's left, its counterpart, and how far the first goes. */
const moves: readonly Move[] = [
  [129, 358, -0.043, -0.025, 0.006],
  [98, 327, -0.045, -0.022, 0.005],
  [64, 294, -0.043, -0.013, 0.003],
  [203, 423, -0.046, -0.028, 0.011],
  [206, 426, -0.057, -0.034, 0.021],
  [216, 436, -0.077, -0.053, 0.03],
  [212, 432, -0.07, -0.06, 0.035],
  [205, 425, -0.054, -0.03, 0.011],
  [36, 266, -0.035, -0.021, 0.007],
  [50, 280, -0.044, -0.036, 0.016],
  [101, 330, -0.027, -0.023, 0.009],
  [187, 411, -0.066, -0.036, 0.021],
  [147, 376, -0.053, -0.038, 0.024],
  [117, 346, -0.012, -0.027, 0.016],
  [118, 347, -0.016, -0.028, 0.015],
  [119, 348, -0.016, -0.018, 0.012],
  [18, 18, 0, -0.023, -0.004],
  [200, 200, 0, -0.011, -0.006],
];

/** The same for lips, and where they lie on a calm face. */
const lipMoves: readonly (readonly [...Move, u: number, v: number, w: number])[] = [
  [61, 291, -0.113, -0.085, 0.052, -0.27, 0.8, 0.09],
  [185, 409, -0.104, -0.066, 0.048, -0.25, 0.78, 0.04],
  [40, 270, -0.084, -0.046, 0.036, -0.21, 0.75, -0.02],
  [39, 269, -0.06, -0.025, 0.025, -0.16, 0.72, -0.06],
  [37, 267, -0.028, -0.007, 0.019, -0.08, 0.7, -0.1],
  [0, 0, 0, -0.004, 0.021, 0, 0.71, -0.11],
  [17, 17, 0, -0.037, 0.008, -0, 0.89, -0.08],
  [84, 314, -0.022, -0.037, 0.011, -0.08, 0.89, -0.08],
  [181, 405, -0.045, -0.041, 0.025, -0.15, 0.87, -0.05],
  [91, 321, -0.069, -0.049, 0.035, -0.21, 0.84, -0.01],
  [146, 375, -0.093, -0.064, 0.048, -0.25, 0.82, 0.04],
  [78, 308, -0.106, -0.071, 0.052, -0.24, 0.79, 0.07],
  [191, 415, -0.099, -0.065, 0.047, -0.2, 0.79, 0.04],
  [80, 310, -0.082, -0.052, 0.04, -0.16, 0.79, 0.01],
  [81, 311, -0.06, -0.039, 0.032, -0.11, 0.79, -0.02],
  [82, 312, -0.034, -0.029, 0.025, -0.06, 0.79, -0.04],
  [13, 13, 0, -0.025, 0.023, 0, 0.79, -0.05],
  [14, 14, 0, -0.025, 0.021, 0, 0.79, -0.06],
  [87, 317, -0.027, -0.028, 0.024, -0.07, 0.79, -0.05],
  [178, 402, -0.052, -0.035, 0.03, -0.12, 0.79, -0.03],
  [88, 318, -0.074, -0.045, 0.038, -0.17, 0.79, 0],
  [95, 324, -0.089, -0.056, 0.048, -0.2, 0.79, 0.04],
];

/** How glad a mouth looks: 0 is a calm one, 1 a clear smile. */
export function gladnessOf({ points }: Upright): number {
  const [left, right, upper, lower] = [61, 291, 13, 14].map((at) => points[at] as Spot) as [Spot, Spot, Spot, Spot];
  const rise = (upper[1] + lower[1] - left[1] - right[1]) / 2;
  return 2.56 * (right[0] - left[0]) + 6.96 * rise - 1.32;
}

/** The middle of a mouth, between its corners and between its lips. */
const middleOf = (spotOf: (point: number) => Spot): Spot => {
  const [a, b, c, d] = [61, 291, 13, 14].map(spotOf) as [Spot, Spot, Spot, Spot];
  return [0, 1, 2].map(
    (axis) => ((a[axis] as number) + (b[axis] as number) + (c[axis] as number) + (d[axis] as number)) / 4,
  ) as unknown as Spot;
};

/** Where calm lips meet. */
const line = 0.79;

/** Lips as most people have them who are so glad. */
function usualLips(glad: number, thick = 1): Map<number, Spot> {
  return new Map(
    lipMoves.flatMap(([left, right, across, down, away, u, v, w]): [number, Spot][] => {
      const spot: Spot = [u + across * glad, line + (v - line) * thick + down * glad, w + away * glad];
      return [
        [left, spot],
        [right, left === right ? spot : [-spot[0], spot[1], spot[2]]],
      ];
    }),
  );
}

/** Cheeks that fell or rose farther would take the hair beside them along. */
const [leastCheek, mostCheek] = [-0.5, 0.9];

export interface Gladder {
  /** How much gladder a face gets; less than 0 takes of a smile. */
  by: number;
  /** How glad it is then. */
  aim: number;
  /** How much of their form lips get from those of most people: pursed or stretched far, they have another one once they move. */
  usual: number;
  /** How much of its width a mouth keeps that gets less glad: its corners tell it, and a small closed mouth is a kissing one. */
  kept: number;
}

export function gladder(face: Upright, { by, aim, usual, kept }: Gladder): PointPull[] {
  const { points, back } = face;
  const at = (point: number) => points[point] as Spot;
  const [before, after] = [usualLips(gladnessOf(face)), usualLips(aim, by < 0 ? 0.9 : 1)];
  const [own, others] = [middleOf(at), middleOf((point) => before.get(point) as Spot)];
  const rooms = [
    [61, 172],
    [291, 397],
  ].map((ends) => {
    const [[x, y], [u, v]] = ends.map((point) => back(at(point))) as [[number, number], [number, number]];
    return Math.hypot(u - x, v - y);
  });
  /** On a head turned aside, the far cheek lies at its outline: moved as far as the other, that would get a dent. */
  const cheek = (side: number) => Math.min(1, (1.3 * (rooms[side] as number)) / Math.max(...rooms, 1e-3));
  return [...moves, ...lipMoves].flatMap(([left, right, ...move]) =>
    (left === right ? [left] : [left, right]).map((point, side): PointPull => {
      const from = at(point);
      const lip = after.get(point);
      const to = from.map((place, axis) => {
        const moved =
          place +
          (move[axis] as number) *
            (lip ? by : clamp(by, leastCheek, mostCheek) * cheek(side)) *
            (side && !axis ? -1 : 1);
        if (!lip) return moved;
        const aimed =
          moved + ((lip[axis] as number) - (others[axis] as number) + (own[axis] as number) - moved) * usual;
        return by < 0 && !axis ? aimed + (place - aimed) * kept : aimed;
      }) as unknown as Spot;
      return { point, from: back(from), to: back(to) };
    }),
  );
}
