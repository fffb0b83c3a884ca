import { clamp } from '../../art/kit/color.ts';
import type { Photo } from '../base/photo.ts';
import { lightness, middleOf } from '../base/planes.ts';
import { levels } from '../base/tone.ts';
import type { Line } from './lines.ts';

/** A light line as it was found, with the light of its place and that of both sides all along. */
interface Seen extends Line {
  own: number[];
  left: number[];
  right: number[];
  /** How many others run beside it. */
  company: number;
}

/** The most lines that are followed in each direction. */
const most = 8;

/** Lines that are lighter than both sides for at least a third of the photo, from row to row. */
function linesIn(
  light: Float32Array,
  [wide, high]: readonly [number, number],
  [across, along]: readonly [number, number],
  far: number,
): Seen[] {
  const score = new Float32Array(wide * high).fill(-20);
  for (let y = 0; y < high; y++)
    for (let x = far; x < wide - far; x++) {
      const at = y * along + x * across;
      const beside = Math.max(light[at - far * across] as number, light[at + far * across] as number);
      score[y * wide + x] = clamp((light[at] as number) - beside, -12, 22) - 6;
    }
  const isRidge = new Uint8Array(score.length);
  for (let at = 1; at < score.length - 1; at++)
    isRidge[at] = Math.max(score[at - 1] as number, score[at] as number, score[at + 1] as number) > 0 ? 1 : 0;
  const lines: Seen[] = [];
  const [sum, from] = [new Float32Array(wide * high), new Int8Array(wide * high)];
  while (lines.length < most) {
    let best = 0;
    for (let at = 0; at < sum.length; at++) {
      let [before, step] = [0, 2];
      if (at >= wide)
        for (let dx = -1; dx <= 1; dx++) {
          const value = (sum[at - wide + dx] as number) - (dx ? 1 : 0);
          if (value > before) [before, step] = [value, dx];
        }
      sum[at] = before + (score[at] as number);
      from[at] = step;
      if ((sum[at] as number) > (sum[best] as number)) best = at;
    }
    const path = [best];
    for (let at = best; from[at] !== 2; path.push(at)) at += (from[at] as number) - wide;
    if (path.length < high * 0.33) break;
    path.reverse();
    for (const at of path) score.fill(-20, at - far, at + far + 1);
    const first = Math.floor((path[0] as number) / wide);
    const lightOf = (step: number) =>
      path.map((at) => light[Math.floor(at / wide) * along + ((at % wide) + step) * across] as number);
    const [before, middle, after] = [lightOf(-1), lightOf(0), lightOf(1)];
    // Of a narrow line, the path may miss the middle by a pixel.
    const own = middle.map((value, k) => Math.max(value, before[k] as number, after[k] as number));
    const [left, right] = [lightOf(-far), lightOf(far)];
    const start = first * along;
    const places = centresOf(
      path.map((at) => at % wide),
      (x, k) => light[start + k * along + x * across] as number,
      far,
    );
    const company = companyOf(isRidge, path, wide, far);
    lines.push({ first, places, across, along, own, left, right, company });
  }
  return lines;
}

/** Within a broad line a path wanders about. The middle is told by the rows around too, most by those where it is seen best. */
function centresOf(path: readonly number[], lightAt: (x: number, k: number) => number, far: number): number[] {
  const [weights, middles] = [new Float32Array(path.length), new Float32Array(path.length)];
  for (const [k, x] of path.entries()) {
    const [left, right] = [lightAt(x - far, k), lightAt(x + far, k)];
    let [sum, moment] = [1e-3, 0];
    for (let step = 1 - far; step < far; step++) {
      const above = Math.max(0, lightAt(x + step, k) - left - ((right - left) * (step + far)) / (2 * far));
      sum += above;
      moment += above * step;
    }
    weights[k] = sum ** 2;
    middles[k] = x + moment / sum;
  }
  return path.map((_, k) => {
    const [from, to] = [Math.max(0, k - 12), Math.min(path.length - 1, k + 12)];
    const slope = ((path[to] as number) - (path[from] as number)) / (to - from);
    let [sum, total] = [0, 0];
    for (let near = from; near <= to; near++) {
      const weight = weights[near] as number;
      sum += weight * ((middles[near] as number) - slope * (near - k));
      total += weight;
    }
    return Math.round(sum / total);
  });
}

/** How many lines run beside one at the same distance, for nearly half of its length. Few are as long themselves. */
function companyOf(isRidge: Uint8Array, path: readonly number[], wide: number, far: number): number {
  const reach = Math.round(Math.max(wide, isRidge.length / wide) / 5);
  const count = new Uint32Array(2 * reach + 1);
  for (const at of path) {
    const x = at % wide;
    for (let step = Math.max(-reach, -x); step <= Math.min(reach, wide - 1 - x); step++)
      if (isRidge[at + step]) count[reach + step] = (count[reach + step] as number) + 1;
  }
  const least = Math.max(path.length * 0.42, 2.2 * middleOf([...count]));
  let [company, last] = [0, Number.NEGATIVE_INFINITY];
  for (let place = 0; place <= 2 * reach; place++) {
    if (Math.abs(place - reach) <= far || (count[place] as number) < least) continue;
    if (place - last > far) company++;
    last = place;
  }
  return company;
}

/** Hair, cables and necklaces are bent. */
function isStraight({ places }: Line): boolean {
  const [from, to] = [places[0] as number, places.at(-1) as number];
  const off = places.map((place, k) => Math.abs(place - from - ((to - from) * k) / places.length));
  return Math.max(...off) < places.length * 0.04;
}

/**
 * Whether the light of a line follows from the paper below the photo, and not from what is beside it: wires, masts and edges
 * change with the things and the light around them.
 */
function isPaper({ own, left, right }: Seen, brightest: number): boolean {
  const light = middleOf(own);
  const rows = [...own.keys()];
  const plain = rows.filter((k) => Math.abs((left[k] as number) - (right[k] as number)) < 24);
  const beside = plain.map((k) => ((left[k] as number) + (right[k] as number)) / 2).sort((a, b) => a - b);
  if (plain.length < own.length * 0.2) return false;
  const range =
    (beside[Math.floor(beside.length * 0.9)] as number) - (beside[Math.floor(beside.length * 0.1)] as number);
  const off = middleOf(own.map((value) => Math.abs(value - light)));
  if (range < 16 || off > Math.min(9, range / 6) || light < brightest * 0.84) return false;
  // Letters and spots in a row have gaps.
  const darker = rows.filter((k) => Math.max(left[k] as number, right[k] as number) < light - 16);
  const isSeen = (k: number) => (own[k] as number) > Math.max(left[k] as number, right[k] as number) + 6;
  return darker.filter(isSeen).length > darker.length * 0.88;
}

/**
 * Scratches and folds that go through much of a photo, and the colour of the paper that shows in them. Several lines side by
 * side are cloth, blinds or a fence, and so are others of the same colour.
 */
export function longScratches(photo: Photo): { lines: Line[]; paper: number[] } | undefined {
  const { data, width: w, height: h } = photo;
  const [brightest] = levels(photo, [0.997]) as [number];
  const far = Math.max(3, Math.round(Math.max(w, h) / 170));
  const light = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++) light[at] = lightness(data, at * 3);
  const found = [...linesIn(light, [w, h], [1, w], far), ...linesIn(light, [h, w], [w, 1], far)];
  const alike = found.filter((line) => isPaper(line, brightest));
  const stripes = alike.filter(({ company }) => company > 1).map(({ own }) => middleOf(own));
  const lines = alike
    .filter(isStraight)
    .filter(({ own }) => stripes.every((stripe) => Math.abs(middleOf(own) - stripe) > 12));
  if (!lines.length) return undefined;
  const colours = lines.map(({ first, places, across, along }) =>
    [0, 1, 2].map((part) =>
      middleOf(places.map((place, k) => data[(place * across + (first + k) * along) * 3 + part] as number)),
    ),
  );
  return { lines, paper: [0, 1, 2].map((part) => middleOf(colours.map((colour) => colour[part] as number))) };
}
