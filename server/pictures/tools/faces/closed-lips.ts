import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Photo } from '../../base/photo.ts';
import { colourAt } from '../bend.ts';
import type { Place } from './cut.ts';
import { lineThrough } from './lowered-lid.ts';

/** How much of the way the upper lip goes: it hardly moves when a jaw closes. */
const upperShare = 0.3;

/** What has less of the light on the lips is the inside of a mouth, below its teeth. */
const dark = 0.55;

/** Where closed lips meet, the upper one hangs a little in the middle, and rises on both sides of it: shares of the mouth's width. */
const bow = (x: number) =>
  0.009 * Math.exp(-((x / 0.2) ** 2)) - 0.005 * Math.exp(-(((Math.abs(x) - 0.42) / 0.22) ** 2));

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
      if (redness > (lips[0] + teeth[0]) / 2 && light > lips[1] * dark) break;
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

/** Evens out a line, so that no lip has teeth. */
const evened =
  (line: Line, reach: number): Line =>
  (across) => {
    let sum = 0;
    for (let by = -3; by <= 3; by++) sum += line(across + (by * reach) / 3) / 7;
    return sum;
  };

/** From the nose to the chin, in one column of a mouth: where both lips begin and end, before and after they close. */
type Bands = readonly [nose: number, top: number, upper: number, lower: number, bottom: number, chin: number];

/** Where a place between bands lies between others. What is between open lips goes. */
function between(v: number, from: Bands, to: Bands): number {
  const at = v < from[1] ? 0 : v < from[2] ? 1 : v < from[3] ? 2 : v < from[4] ? 3 : 4;
  const [a, b, c, d] = [from[at], from[at + 1], to[at], to[at + 1]] as [number, number, number, number];
  return c + ((v - a) / Math.max(1e-3, b - a)) * (d - c);
}

/**
 * Closes a mouth: its lips meet, as full as they are when nobody laughs, and the skin up to nose and chin follows. Gives the photo,
 * and the face as it is then.
 */
export function withClosedLips(photo: Photo, face: Face): { photo: Photo; face: Face } {
  const { width, height } = photo;
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  const level = (at: number): Place => {
    const [x, y] = face.points[at] as Point;
    return [x * cos + y * sin, y * cos - x * sin];
  };
  const back = (u: number, v: number) => [u * cos - v * sin, u * sin + v * cos] as const;
  const [inTop, inBottom, outTop, outBottom] = [
    rings.mouth.slice(0, 11),
    [...rings.mouth.slice(10), rings.mouth[0]],
    rings.lips.slice(0, 11),
    [...rings.lips.slice(10), rings.lips[0]],
  ].map((line) => lineThrough(line.map((at) => level(at as number)))) as [Line, Line, Line, Line];
  const [left, right, nose, chin] = [61, 291, 2, 152].map(level) as [Place, Place, Place, Place];
  const wide = right[0] - left[0];
  const beyond = teethBeyond(photo, face, wide, back, [inTop, inBottom]);
  const [top, upper, lower, bottom] = [
    outTop,
    (u: number) => inTop(u) - beyond(u, -1),
    (u: number) => inBottom(u) + beyond(u, 1),
    outBottom,
  ].map((line) => evened(line, wide * 0.05)) as [Line, Line, Line, Line];
  const middle = (left[0] + right[0]) / 2;
  const thick = [upper(middle) - top(middle), bottom(middle) - lower(middle)].map((value) =>
    Math.max(value, wide * 0.04),
  ) as [number, number];
  // A laugh has stretched the upper lip.
  const fuller = clamp((0.7 * thick[1]) / thick[0], 1, 2);
  const meet = upper(middle) + Math.max(0, lower(middle) - upper(middle)) * upperShare;
  const columns = new Map<number, readonly [open: Bands, closed: Bands]>();
  const bandsAt = (across: number): readonly [open: Bands, closed: Bands] => {
    const u = Math.round(clamp(across, left[0], right[0]) * 2) / 2;
    const known = columns.get(u);
    if (known) return known;
    const x = clamp((2 * (u - middle)) / wide, -1, 1);
    const line = left[1] + ((right[1] - left[1]) * (u - left[0])) / wide;
    const seam = line + (meet - (left[1] + right[1]) / 2) * (1 - x * x) + bow(x) * wide;
    const [a, d] = [top(u), bottom(u)];
    const b = Math.max(a, upper(u));
    const c = Math.min(d, Math.max(b, lower(u)));
    const found = [
      [nose[1], a, b, c, d, chin[1]],
      [nose[1], seam - (b - a) * fuller, seam, seam, seam + (d - c) * 1.08, chin[1]],
    ] as const;
    columns.set(u, found);
    return found;
  };
  /** Beyond the corners less and less moves. */
  const shareAt = (u: number) => smooth(-0.12, 0.02, Math.min(u - left[0], right[0] - u) / wide);
  const moved = ([x, y, z]: Point): Point => {
    const [u, v] = [x * cos + y * sin, y * cos - x * sin];
    if (v < nose[1] || v > chin[1]) return [x, y, z];
    const [open, closed] = bandsAt(u);
    const now = v + (between(v, open, closed) - v) * shareAt(u);
    return [...back(u, now), z];
  };
  const lipColour = (from: number, to: number) => {
    const sum = [0, 0, 0];
    for (let step = -5; step <= 5; step++) {
      const [x, y] = face.points[from] as Point;
      const [u, v] = face.points[to] as Point;
      const along = (step / 5) * 0.25 * wide;
      colourAt(photo, (x + u) / 2 + along * cos, (y + v) / 2 + along * sin, colour);
      for (let part = 0; part < 3; part++) sum[part] = (sum[part] as number) + (colour[part] as number) / 11;
    }
    return sum;
  };
  const colour = [0, 0, 0];
  const below = lipColour(17, 14);
  const shadow = below.map((value, part) => value * (part ? 0.36 : 0.46));
  const data = photo.data.slice();
  for (let y = Math.max(0, Math.floor(face.top)); y < Math.min(height, face.bottom); y++)
    for (let x = Math.max(0, Math.floor(face.left)); x < Math.min(width, face.right); x++) {
      const [u, v] = [x * cos + y * sin, y * cos - x * sin];
      const share = shareAt(u);
      if (v <= nose[1] || v >= chin[1] || !share) continue;
      const [open, closed] = bandsAt(u);
      const seam = closed[2];
      const from = between(v < seam ? Math.min(v, seam - 1e-3) : Math.max(v, seam + 1e-3), closed, open);
      colourAt(photo, ...back(u, v + (from - v) * share), colour);
      const near = smooth(0, 0.14, Math.min(u - left[0], right[0] - u) / wide);
      const isUpper = smooth(closed[1], closed[1] + (seam - closed[1]) * 0.35, v) * smooth(seam + 0.5, seam - 0.5, v);
      const fine = wide * (0.013 + 0.008 * near);
      const shade =
        0.75 * Math.exp(-(((v - seam) / fine) ** 2)) * smooth(0, 0.3, Math.min(u - left[0], right[0] - u) / wide);
      for (let part = 0; part < 3; part++) {
        const own = colour[part] as number;
        // An upper lip is the lower one in the shade.
        const lip = own + ((below[part] as number) * 0.86 - own) * isUpper * near * 0.65;
        data[(y * width + x) * 3 + part] = lip + ((shadow[part] as number) - lip) * shade;
      }
    }
  return { photo: { ...photo, data }, face: { ...face, points: face.points.map(moved) } };
}
