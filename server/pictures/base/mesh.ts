import type { Face, Point } from './faces.ts';

/** Rings of the mesh, to be joined in this order. */
export const rings = {
  oval: [
    10, 338, 297, 332, 284, 251, 389, 356, 454, 323, 361, 288, 397, 365, 379, 378, 400, 377, 152, 148, 176, 149, 150,
    136, 172, 58, 132, 93, 234, 127, 162, 21, 54, 103, 67, 109,
  ],
  lips: [61, 185, 40, 39, 37, 0, 267, 269, 270, 409, 291, 375, 321, 405, 314, 17, 84, 181, 91, 146],
  mouth: [78, 191, 80, 81, 82, 13, 312, 311, 310, 415, 308, 324, 318, 402, 317, 14, 87, 178, 88, 95],
  /** The eye on the picture's left, and the one on its right. */
  eyes: [
    [33, 246, 161, 160, 159, 158, 157, 173, 133, 155, 154, 153, 145, 144, 163, 7],
    [362, 398, 384, 385, 386, 387, 388, 466, 263, 249, 390, 373, 374, 380, 381, 382],
  ],
  brows: [
    [70, 63, 105, 66, 107, 55, 65, 52, 53, 46],
    [300, 293, 334, 296, 336, 285, 295, 282, 283, 276],
  ],
} as const;
/** A ring of the mesh as points of an SVG polygon. */
export const polygon = ({ points }: Face, ring: readonly number[]) =>
  ring
    .map((at) =>
      (points[at] as Point)
        .slice(0, 2)
        .map((value) => value.toFixed(1))
        .join(','),
    )
    .join(' ');

/** Whether a place lies within an outline. */
export function isWithin(outline: readonly Point[], x: number, y: number): boolean {
  let isIn = false;
  let last = outline[outline.length - 1] as Point;
  for (const next of outline) {
    if (next[1] > y !== last[1] > y && x < ((last[0] - next[0]) * (y - next[1])) / (last[1] - next[1]) + next[0])
      isIn = !isIn;
    last = next;
  }
  return isIn;
}
