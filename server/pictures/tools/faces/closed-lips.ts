import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Photo } from '../../base/photo.ts';
import { colourAt } from '../bend.ts';
import type { Place } from './cut.ts';
import { lineThrough } from './lowered-lid.ts';

/** How much of the way the upper lip goes: it hardly moves when a jaw closes. */
const upperShare = 0.3;

type Line = (across: number) => number;

const mid = (a: Point, b: Point, axis: number) => ((a[axis] as number) + (b[axis] as number)) / 2;

/** The mesh leaves out a little of what shows between lips: how far up, -1, or down, 1, there are teeth beyond its lines. */
function teethBeyond(
  photo: Photo,
  { points }: Face,
  wide: number,
  back: (u: number, v: number) => readonly [x: number, y: number],
  lines: readonly [upper: Line, lower: Line],
): (across: number, side: -1 | 1) => number {
  const colour = [0, 0, 0];
  const toneAt = (x: number, y: number): readonly [redness: number, light: number] => {
    const [r, g, b] = colourAt(photo, x, y, colour) as [number, number, number];
    return [(r - g) / Math.max(30, r + g + b), r + g + b];
  };
  const meanOf = (places: readonly (readonly number[])[]) =>
    places
      .map(([x = 0, y = 0]) => toneAt(x, y))
      .reduce(([a, b], [c, d]) => [a + c / places.length, b + d / places.length], [0, 0]);
  const between = (a: number, b: number) => [0, 1].map((axis) => mid(points[a] as Point, points[b] as Point, axis));
  const lips = meanOf([between(0, 13), between(17, 14), between(37, 82), between(267, 312)]);
  const teeth = meanOf([between(13, 14), between(82, 87), between(312, 317)]);
  if (lips[0] - teeth[0] < 0.025) return () => 0;
  const reach = wide * 0.09;
  const found = { [-1]: new Map<number, number>(), 1: new Map<number, number>() };
  const at = (column: number, side: -1 | 1) => {
    const known = found[side].get(column);
    if (known !== undefined) return known;
    let far = 0;
    const from = lines[side < 0 ? 0 : 1](column);
    for (; far < reach; far++) {
      const [redness, light] = toneAt(...back(column, from + far * side));
      if (redness > (lips[0] + teeth[0]) / 2 || light < lips[1]) break;
    }
    const spare = far ? far + wide * 0.012 : 0;
    found[side].set(column, spare);
    return spare;
  };
  // One column that ends early would leave a streak of tooth on the lip.
  const step = Math.max(1, Math.round(wide / 40));
  const most = (column: number, side: -1 | 1) => Math.max(...[-1, 0, 1].map((by) => at(column + by * step, side)));
  const even = { [-1]: new Map<number, number>(), 1: new Map<number, number>() };
  return (across, side) => {
    const column = Math.round(across);
    const known = even[side].get(column);
    if (known !== undefined) return known;
    let sum = 0;
    for (let by = -3; by <= 3; by++) sum += most(column + by * step, side) / 7;
    even[side].set(column, sum);
    return sum;
  };
}

/**
 * Closes a mouth: both lips are drawn over what shows between them until they meet, and the skin around them follows. Gives
 * the photo, and the face as it is then.
 */
export function withClosedLips(photo: Photo, face: Face): { photo: Photo; face: Face } {
  const { width, height } = photo;
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  const level = (at: number): Place => {
    const [x, y] = face.points[at] as Point;
    return [x * cos + y * sin, y * cos - x * sin];
  };
  const [upper, lower] = [rings.mouth.slice(0, 11), [...rings.mouth.slice(10), rings.mouth[0]]].map((line) =>
    lineThrough(line.map(level)),
  ) as [Line, Line];
  const [left, right, nose, chin] = [78, 308, 2, 152].map(level) as [Place, Place, Place, Place];
  const wide = right[0] - left[0];
  const beyond = teethBeyond(photo, face, wide, (u, v) => [u * cos - v * sin, u * sin + v * cos], [upper, lower]);
  /** How far the lips are open, and where they will meet. */
  const gapAt = (u: number): readonly [open: number, seam: number] => {
    const inside = clamp(u, left[0], right[0]);
    const [top, bottom] = [upper(inside) - beyond(u, -1), lower(inside) + beyond(u, 1)];
    const open = Math.max(0, bottom - top) * smooth(-0.15, 0, Math.min(u - left[0], right[0] - u) / wide);
    return [open, top + open * upperShare];
  };
  /** How far up or down the colour of a place comes from, and how far it is from the gap between the lips. */
  const from = (u: number, v: number): readonly [by: number, line: number] => {
    const [open, seam] = gapAt(u);
    const far = Math.abs(v - seam);
    if (v < seam) return [-open * upperShare * (1 - clamp(far / Math.max(1, seam - nose[1]))) ** 1.5, far];
    return [open * (1 - upperShare) * (1 - clamp(far / Math.max(1, chin[1] - seam))) ** 1.5, far];
  };
  const moved = ([x, y, z]: Point): Point => {
    const [u, v] = [x * cos + y * sin, y * cos - x * sin];
    if (v < nose[1]) return [x, y, z];
    const [open, seam] = gapAt(u);
    // Each lip stays on its side of the line where they meet.
    const side = v < seam + open * (0.5 - upperShare) ? -1 : 1;
    let now = v;
    for (let n = 0; n < 4; n++) {
      now = v - from(u, now)[0];
      if ((now - seam) * side < 0) now = seam + side * 1e-3;
    }
    return [u * cos - now * sin, u * sin + now * cos, z];
  };
  const data = photo.data.slice();
  const colour = [0, 0, 0];
  const thick = wide * 0.018;
  const [above, below] = [0, 17].map((edge, side) => {
    const [[fromX, fromY], [toX, toY]] = [face.points[edge], face.points[side ? 14 : 13]] as [Point, Point];
    return colourAt(photo, (fromX + toX) / 2, (fromY + toY) / 2, [0, 0, 0]);
  }) as [number[], number[]];
  const dark = above.map((value, part) => (value + (below[part] as number)) * (part ? 0.2 : 0.27));
  for (let y = Math.max(0, Math.floor(face.top)); y < Math.min(height, face.bottom); y++)
    for (let x = Math.max(0, Math.floor(face.left)); x < Math.min(width, face.right); x++) {
      const [u, v] = [x * cos + y * sin, y * cos - x * sin];
      if (v < nose[1] || v > chin[1]) continue;
      const [by, line] = from(u, v);
      if (Math.abs(by) < 0.02 && line > thick * 3) continue;
      colourAt(photo, x - by * sin, y + by * cos, colour);
      // Where lips meet there is little light, and a rim of teeth may be left.
      const near = smooth(0, 0.12, Math.min(u - left[0], right[0] - u) / wide);
      const shade = 0.7 * Math.exp(-((line / thick) ** 2)) * near;
      for (let part = 0; part < 3; part++) {
        const lip = colour[part] as number;
        data[(y * width + x) * 3 + part] = lip + ((dark[part] as number) - lip) * shade;
      }
    }
  return { photo: { ...photo, data }, face: { ...face, points: face.points.map(moved) } };
}
