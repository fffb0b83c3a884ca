import type { Face } from '../../base/faces.ts';

/** To the right, down, and away from whoever looks. */
export type Spot = readonly [across: number, down: number, away: number];

/** A face as it is seen from the front, however the head is held. 1 is from one outer corner of the eyes to the other. */
export interface Upright {
  points: readonly Spot[];
  /** Where a spot of the head lies in the photo. */
  back(spot: Spot): [x: number, y: number];
}

const times = (a: Spot, b: Spot) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
const less = (a: Spot, b: Spot, by = 1): Spot => [a[0] - b[0] * by, a[1] - b[1] * by, a[2] - b[2] * by];
const ofLength1 = (a: Spot): Spot => less([0, 0, 0], a, -1 / Math.max(1e-6, Math.sqrt(times(a, a))));

export function upright(face: Face): Upright {
  const at = (point: number) => face.points[point] as Spot;
  const eyes = less(at(263), at(33));
  const right = ofLength1(eyes);
  const long = less(at(152), at(10));
  const down = ofLength1(less(long, right, times(long, right)));
  const away: Spot = [
    right[1] * down[2] - right[2] * down[1],
    right[2] * down[0] - right[0] * down[2],
    right[0] * down[1] - right[1] * down[0],
  ];
  const [middle, span] = [at(168), Math.max(1e-3, Math.sqrt(times(eyes, eyes)))];
  return {
    points: face.points.map((place): Spot => {
      const from = less(place, middle);
      return [times(from, right) / span, times(from, down) / span, times(from, away) / span];
    }),
    back: ([u, v, w]) => [
      middle[0] + span * (u * right[0] + v * down[0] + w * away[0]),
      middle[1] + span * (u * right[1] + v * down[1] + w * away[1]),
    ],
  };
}
