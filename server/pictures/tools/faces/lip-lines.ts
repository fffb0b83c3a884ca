import { clamp } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Photo } from '../../base/photo.ts';
import { type Seen, seen } from '../../base/seen.ts';
import { colourAt } from '../bend.ts';
import type { Place } from './cut.ts';

/** From the upper edge of the upper lip to the lower edge of the lower one, at some places across. */
const columns = [
  [40, 81, 178, 181],
  [37, 82, 87, 84],
  [0, 13, 14, 17],
  [267, 312, 317, 314],
  [270, 311, 402, 405],
] as const;

/** The inner edges of both lips, one above the other. */
const pairs = [1, 2, 3, 4, 5, 6, 7, 8, 9].map((at) => [rings.mouth[at], rings.mouth[20 - at]] as [number, number]);

const colour = [0, 0, 0];
const seenAt = (photo: Photo, x: number, y: number): Seen =>
  seen(
    colourAt(photo, x, y, colour).map((part) => clamp(part, 0, 255)),
    0,
  );

const between = ([x, y]: Place, [u, v]: Place, share: number): Place => [x + (u - x) * share, y + (v - y) * share];

/** How light and how red both lips are, in each column. */
function lipsOf(photo: Photo, { points }: Face): (readonly [upper: Seen, lower: Seen])[] {
  const usual = (a: number, b: number): Seen => {
    const found = [0.3, 0.5, 0.7].map((share) =>
      seenAt(photo, ...(between(points[a] as Place, points[b] as Place, share) as [number, number])),
    );
    return [0, 1, 2].map((part) => found.reduce((sum, one) => sum + (one[part] as number) / 3, 0)) as Seen;
  };
  return columns.map(([top, upper, lower, bottom]) => [usual(top, upper), usual(lower, bottom)]);
}

/** How much the light differs along each lip: much below a moustache, a finger or a shadow across the mouth. */
const unevenness = (lips: ReturnType<typeof lipsOf>): number =>
  Math.max(
    ...[0, 1].map((lip) => {
      const lights = lips.map((column) => (column[lip] as Seen)[0]);
      return Math.max(...lights) - Math.min(...lights);
    }),
  );

/** Whether half of a mouth lies in the dark. */
export const isInShade = (photo: Photo, face: Face) => unevenness(lipsOf(photo, face)) > 0.38;

/** Whether both lips are there from side to side: no moustache hangs over them, and no finger lies on them. */
export function showsLips(photo: Photo, face: Face, skin: Seen): boolean {
  const lips = lipsOf(photo, face);
  const redness = [0, 1].map((lip) => lips.reduce((sum, column) => sum + (column[lip] as Seen)[1] / lips.length, 0));
  // Hair is less red than skin.
  return unevenness(lips) < 0.3 && redness.some((red) => red > skin[1] - 0.012);
}

/** Whether the mesh took the inside of a wide open mouth for its lower lip: a real one has more light than the upper one. */
export function isLipInside(photo: Photo, face: Face): boolean {
  const [upper, lower] = [0, 1].map((lip) =>
    lipsOf(photo, face).reduce((sum, column) => sum + (column[lip] as Seen)[0], 0),
  ) as [number, number];
  return lower < upper * 0.78;
}

/** Whether something shows between lips that is less red than they are, and not dark. */
export function showsTeeth(photo: Photo, face: Face): boolean {
  const lips = lipsOf(photo, face);
  const found = columns.slice(1, 4).map(([top, upper, lower, bottom], at) => {
    const [above, below] = lips[at + 1] as readonly [Seen, Seen];
    const [from, to] = [
      between(face.points[upper] as Place, face.points[top] as Place, 0.25),
      between(face.points[lower] as Place, face.points[bottom] as Place, 0.25),
    ];
    let most = -1;
    for (let share = 0; share <= 1; share += 0.07) {
      const [light, red] = seenAt(photo, ...(between(from, to, share) as [number, number]));
      const lighter = light - Math.max(above[0], below[0]);
      // In a blur they are only light.
      const isBright = lighter > 0.06 ? 0.02 : 0;
      most = Math.max(most, Math.min(above[1], below[1]) - red + 0.3 * Math.min(0, lighter) + isBright);
    }
    return most;
  });
  return found.filter((most) => most > 0.024).length > 1;
}

/** Moves the inner edges of lips up or down, each to where `matchAt` is highest within reach; their neighbours have a say. */
function fitted(
  face: Face,
  edges: readonly number[],
  reach: number,
  matchAt: (x: number, y: number, off: number) => number,
): Point[] {
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  const offs = edges.map((edge) => {
    const [x, y] = face.points[edge] as Point;
    let [best, found] = [Number.NEGATIVE_INFINITY, 0];
    for (let off = -reach; off <= reach; off += Math.max(0.5, reach / 12)) {
      const value = matchAt(x - off * sin, y + off * cos, off / reach);
      if (value > best) [best, found] = [value, off];
    }
    return found;
  });
  return edges.map((edge, at) => {
    const off = [offs[at - 1] ?? 0, offs[at] as number, offs[at + 1] ?? 0].sort((a, b) => a - b)[1] as number;
    const [x, y, z] = face.points[edge] as Point;
    return [x - off * sin, y + off * cos, z];
  });
}

function withLines(face: Face, upper: readonly Point[], lower: readonly Point[]): Face {
  const points = face.points.slice();
  for (const [at, [above, below]] of pairs.entries()) {
    points[above] = upper[at] as Point;
    points[below] = lower[at] as Point;
  }
  return { ...face, points };
}

const wideOf = ({ points }: Face): number => {
  const [a, b] = [points[61], points[291]] as [Point, Point];
  return Math.hypot(a[0] - b[0], a[1] - b[1]);
};

/** Of closed lips the mesh only knows roughly where they meet: it is the darkest line between them. */
export function whereLipsMeet(photo: Photo, face: Face): Face {
  const points = face.points.slice();
  const gaps = pairs.map(([upper, lower]) => {
    const [a, b] = [points[upper], points[lower]] as [Point, Point];
    points[upper] = [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2, a[2]];
    return [(b[0] - a[0]) * 0.4, (b[1] - a[1]) * 0.4] as const;
  });
  const edges = pairs.map(([upper]) => upper);
  const dark = (x: number, y: number, off: number) => -seenAt(photo, x, y)[0] * (1 + 0.2 * off ** 2);
  const middle = fitted({ ...face, points }, edges, wideOf(face) * 0.09, dark);
  // What little shows between them goes.
  const [upper, lower] = [-1, 1].map((side) =>
    middle.map(([x, y, z], at): Point => {
      const [u, v] = gaps[at] as readonly [number, number];
      return [x + u * side, y + v * side, z];
    }),
  ) as [Point[], Point[]];
  return withLines(face, upper, lower);
}

/** As if lips met where the teeth end, and the lower one begins: from there a laughing mouth opens farther. */
export function belowTeeth(photo: Photo, face: Face): Face {
  const [wide, edges] = [wideOf(face), pairs.map(([, lower]) => lower)];
  const [du, dv] = [-Math.sin(face.roll) * wide * 0.025, Math.cos(face.roll) * wide * 0.025];
  const begins = (x: number, y: number, off: number) =>
    seenAt(photo, x + du, y + dv)[1] - seenAt(photo, x - du, y - dv)[1] - 0.01 * off ** 2;
  const lower = fitted(face, edges, wide * 0.07, begins).map(([x, y, z]): Point => [x + du * 0.6, y + dv * 0.6, z]);
  return withLines(face, lower, lower);
}

/** From the corner of a mouth to its middle; those beside the corner follow it less and less. */
const ends = [
  [61, 78, 185, 146, 191, 95, 40, 91, 80, 88],
  [291, 308, 409, 375, 415, 324, 270, 321, 310, 318],
] as const;

/** The mesh ends a laughing mouth before its corners: the dark line between the lips goes on. */
export function toCorners(photo: Photo, face: Face): Face {
  const points = face.points.slice();
  const wide = wideOf(face);
  const [a, b] = [points[61], points[291]] as [Point, Point];
  for (const [side, end] of ends.entries()) {
    const [x, y] = side ? b : a;
    const way = side ? 1 : -1;
    const [du, dv] = [((b[0] - a[0]) / wide) * way, ((b[1] - a[1]) / wide) * way];
    const lightAt = (along: number, down: number) =>
      seenAt(photo, x + (du * along - dv * way * down) * wide, y + (dv * along + du * way * down) * wide)[0];
    let [far, seam] = [0, 0];
    for (let along = 0; along < 0.075; along += 0.01) {
      let [darkest, at] = [9, 0];
      for (let down = seam - 0.03; down <= seam + 0.03; down += 0.01) {
        const light = lightAt(along, down);
        if (light < darkest) [darkest, at] = [light, down];
      }
      const beside = Math.min(lightAt(along, at - 0.07), lightAt(along, at + 0.07));
      if (beside - darkest < 0.09) break;
      [far, seam] = [along, at];
    }
    for (const [place, point] of end.entries()) {
      const share = place < 2 ? 1 : place < 6 ? 0.7 : 0.35;
      const [u, v, w] = points[point] as Point;
      const [out, down] = [far * wide * share, seam * wide * share];
      points[point] = [u + du * out - dv * way * down, v + dv * out + du * way * down, w];
    }
  }
  return { ...face, points };
}
