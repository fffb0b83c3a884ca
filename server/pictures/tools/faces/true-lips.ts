import { clamp } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Photo } from '../../base/photo.ts';
import { seen } from '../../base/seen.ts';
import { colourAt } from '../bend.ts';
import { skinOf } from './face.ts';

type Four = [top: number, upper: number, lower: number, bottom: number];

/** From the left corner of a mouth to its right one: the outer and the inner edge of the upper lip, then of the lower one. */
const columns = [1, 2, 3, 4, 5, 6, 7, 8, 9].map(
  (at) => [rings.lips[at], rings.mouth[at], rings.mouth[20 - at], rings.lips[20 - at]] as Four,
);
const corners = [61, 291, 78, 308];

/** Each column is looked at in so many steps, and so long, in widths of a mouth. */
const [steps, long] = [60, 1.2];
/** How far the edges of lips may lie beside their places, in steps. The upper lip hardly ever lies below its own. */
const offs = [-8, -6, -4, -2, 0, 2, 4, 6, 8];
const [topOffs, upperOffs] = [offs.slice(0, 6), offs.slice(0, 7)];

/** How much lips stand out, at the least, that are painted or moved. */
export const leastLips = 0.035;

/** The sums of how much each step of a column looks like a lip, and where the mesh has the edges. */
interface Column {
  sums: Float32Array;
  edges: Four;
}

function meanOf(sums: Float32Array, from: number, to: number): number {
  const [first, last] = [clamp(Math.round(from), 0, steps - 1), clamp(Math.round(to), 1, steps)];
  return last > first ? ((sums[last] as number) - (sums[first] as number)) / (last - first) : 0;
}

/** How much lips stand out with their edges moved so far, or nothing where that can't be a mouth. */
function clearness(found: readonly Column[], moved: Four): number | undefined {
  let clear = 0;
  for (const { sums, edges } of found) {
    const [top, upper, lower, bottom] = edges.map((edge, at) => edge + (moved[at] as number)) as Four;
    if (upper - top < 2.5 || lower < upper - 0.5 || bottom - lower < 3) return undefined;
    const [above, below] = [meanOf(sums, top - 4, top), meanOf(sums, bottom, bottom + 4)];
    const [first, second] = [meanOf(sums, top, upper), meanOf(sums, lower, bottom)];
    const between = lower - upper > 2 ? Math.min(first, second) - meanOf(sums, upper, lower) : 0.01;
    // What is paler than skin are teeth: no lip ends there.
    clear += first - Math.max(above, -0.01) + 1.3 * (second - Math.max(below, -0.01)) + between;
  }
  return clear / found.length;
}

/** In doubt the mesh is right, above all about the upper edge and about how thick the lower lip is. */
const unlikely = ([top, upper, lower, bottom]: Four) =>
  4 * top ** 2 +
  upper ** 2 +
  lower ** 2 +
  bottom ** 2 +
  (top - upper) ** 2 +
  (upper - lower) ** 2 +
  4 * (lower - bottom) ** 2;

function bestOf(found: readonly Column[]): { moved: Four; clear: number } {
  let best = { moved: [0, 0, 0, 0] as Four, clear: 0 };
  let most = Number.NEGATIVE_INFINITY;
  for (const top of topOffs)
    for (const upper of upperOffs)
      for (const lower of offs)
        for (const bottom of offs) {
          const moved: Four = [top, upper, lower, bottom];
          const clear = clearness(found, moved);
          if (clear === undefined) continue;
          const score = clear - unlikely(moved) * 0.00012;
          if (score > most) [best, most] = [{ moved, clear }, score];
        }
  return best;
}

/**
 * Moves the lips of a mesh to where their colours are: redder than skin and teeth, and lighter than the inside of a mouth. `clear`
 * says how much they stand out: hardly where something covers them.
 */
export function trueLips(photo: Photo, face: Face): { face: Face; clear: number } {
  const skin = seen(skinOf(photo, face), 0);
  // Without colours, the mesh knows better.
  if (Math.hypot(skin[1], skin[2]) < 0.012) return { face, clear: 1 };
  const points = face.points.slice();
  const [[a, b], [c, d]] = [points[61], points[291]] as [Point, Point];
  const wide = Math.max(1, Math.hypot(c - a, d - b));
  const [cos, sin] = [(c - a) / wide, (d - b) / wide];
  const step = (wide * long) / steps;
  const colour = [0, 0, 0];
  const lipAt = (x: number, y: number) => {
    const [light, red] = seen(
      colourAt(photo, x, y, colour).map((part) => clamp(part, 0, 255)),
      0,
    );
    const redder = red / Math.max(0.12, light) - skin[1] / skin[0] - 2 * Math.max(0, 0.55 * skin[0] - light);
    return clamp(redder < 0 ? 3 * redder : redder, -0.25, 0.12);
  };
  const found = columns.slice(2, 7).map((column): Column => {
    const places = column.map((point) => points[point] as Point);
    const [x, y] = [0, 1].map((axis) => places.reduce((sum, place) => sum + (place[axis] as number) / 4, 0)) as [
      number,
      number,
    ];
    const sums = new Float32Array(steps + 1);
    for (let at = 0; at < steps; at++) {
      const down = (at + 0.5 - steps / 2) * step;
      const lips = [-0.04, 0, 0.04].map((aside) =>
        lipAt(x - sin * down + cos * aside * wide, y + cos * down + sin * aside * wide),
      );
      sums[at + 1] = (sums[at] as number) + lips.reduce((sum, lip) => sum + lip / 3, 0);
    }
    return { sums, edges: places.map(([u, v]) => ((v - y) * cos - (u - x) * sin) / step + steps / 2) as Four };
  });
  const { moved, clear } = bestOf(found);
  const move = (point: number, by: number) => {
    const [x, y, z] = points[point] as Point;
    points[point] = [x - sin * by * step, y + cos * by * step, z];
  };
  // Corners only follow what all edges have in common, and what lies beside them follows them.
  const common = moved.reduce((sum, off) => sum + off, 0) / 8;
  for (const corner of corners) move(corner, common);
  for (const [at, column] of columns.entries())
    for (const [edge, point] of column.entries())
      move(point, common + ((moved[edge] as number) - common) * (1 - (at - 4) ** 2 / 36));
  return { face: { ...face, points }, clear };
}
