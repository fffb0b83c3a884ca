import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Place } from './cut.ts';
import type { Side } from './eyes.ts';

export interface LoweredLid {
  /** Nothing changes farther from here than `reach`. */
  middle: Place;
  reach: number;
  /** Where a place gets its colour from, and how much of it: nothing where all stays. */
  from(x: number, y: number): readonly [x: number, y: number, share: number] | undefined;
}

/** How far down a line of places is, at a place across. */
export function lineThrough(places: readonly Place[]): (across: number) => number {
  const line = [...places].sort((a, b) => a[0] - b[0]);
  const [first, last] = [line[0] as Place, line.at(-1) as Place];
  return (across) => {
    if (across <= first[0]) return first[1];
    const next = line.findIndex(([x]) => x >= across);
    if (next < 1) return last[1];
    const [[x0, y0], [x1, y1]] = [line[next - 1] as Place, line[next] as Place];
    return y0 + ((y1 - y0) * (across - x0)) / Math.max(1e-3, x1 - x0);
  };
}

/**
 * Draws the upper lid down over an eye, as skin does: what lies between it and the brow gets longer. `shut`: from 0 to 1.
 * Gives nothing for an eye of a few pixels.
 */
export function loweredLid(face: Face, side: Side, shut: number): LoweredLid | undefined {
  const ring = rings.eyes[side];
  const [ax = 0, ay = 0] = face.points[ring[0]] ?? [];
  const [bx = 0, by = 0] = face.points[ring[8]] ?? [];
  const long = Math.hypot(bx - ax, by - ay);
  if (long < 6) return undefined;
  const [cos, sin] = [(bx - ax) / long, (by - ay) / long];
  // From here on the eye lies level, and begins at its left corner.
  const level = (at: number): Place => {
    const [x = 0, y = 0] = face.points[at] ?? [];
    return [(x - ax) * cos + (y - ay) * sin, (y - ay) * cos - (x - ax) * sin];
  };
  const upper = lineThrough(ring.slice(0, 9).map(level));
  const under = lineThrough([ring[0], ...ring.slice(8)].map(level));
  const brow = lineThrough(rings.brows[side].slice(5).map(level));
  const spare = long * 0.35;
  // Lashes go down as they are.
  const lash = long * 0.09;
  return {
    middle: [(ax + bx) / 2, (ay + by) / 2],
    reach: long * 0.95,
    from(x, y) {
      const [u, v] = [(x - ax) * cos + (y - ay) * sin, (y - ay) * cos - (x - ax) * sin];
      if (u < -spare || u > long + spare) return undefined;
      const inside = clamp(u, 0, long);
      const lid = upper(inside);
      const open = Math.max(0, under(inside) + long * 0.045 - lid);
      const edge = lid + open * shut * smooth(-spare, 0, u) * smooth(long + spare, long, u);
      const top = Math.min(lid - lash * 1.5, lid + (brow(inside) - lid) * 0.85);
      if (v <= top || v >= edge + 1) return undefined;
      const below = Math.min(v, edge) - edge + lash;
      const from = below > 0 ? lid - lash + below : top + ((v - top) * (lid - lash - top)) / (edge - lash - top);
      return [ax + u * cos - from * sin, ay + u * sin + from * cos, v > edge ? edge + 1 - v : 1];
    },
  };
}
