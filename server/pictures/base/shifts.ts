import { chance, comparing, type Level, search, sourcesOf } from './patches.ts';

/** How far a piece of a photo is moved to fill a hole: from there it comes. */
export type Shift = readonly [across: number, down: number];

/** By how many shifts a hole may be filled, and how many more there may be until each of its pixels can be. */
const [most, evenMore] = [140, 180];

/** Where each shift leads from, or -1 where nothing of the same kind is known there. */
export function fromWhere({ w, h, open, kind }: Level, at: number, [dx, dy]: Shift): number {
  const x = (at % w) + dx;
  const y = (at - (at % w)) / w + dy;
  if (x < 0 || y < 0 || x >= w || y >= h) return -1;
  const from = y * w + x;
  return open[from] || kind[from] !== kind[at] ? -1 : from;
}

/** Where else each patch is seen once more, and how unlike that is: what is seen only once should not be copied. */
function seenAgain(level: Level): { sources: number[]; places: Int32Array; rare: Float32Array } {
  const { w, h, open, kind } = level;
  const kinds = new Set(kind.filter((_, at) => open[at]));
  const sources = sourcesOf(level).filter((at) => kinds.has(kind[at] as number));
  const whole = new Uint8Array(w * h);
  for (const at of sources) whole[at] = 1;
  const random = chance();
  const [places, rare] = [new Int32Array(w * h).fill(-1), new Float32Array(w * h)];
  for (const at of sources) places[at] = sources[Math.floor(random() * sources.length)] as number;
  const near = Math.max(w, h) / 12;
  const unlike = comparing(level);
  // Right beside it everything looks alike.
  const apart = (at: number, to: number, limit: number) => {
    const across = Math.abs((to % w) - (at % w));
    const down = Math.abs(Math.floor(to / w) - Math.floor(at / w));
    return Math.max(across, down) < near ? Number.MAX_VALUE : unlike(at, to, limit);
  };
  search(level, { targets: sources, whole, places, costs: rare }, apart, random);
  return { sources, places, rare };
}

/** Adds shifts until each pixel of a hole can be filled by one, if there is any. */
function completed(level: Level, shifts: Shift[]): Shift[] {
  const { w, h, open } = level;
  const isFilled = (at: number, shift: Shift) => fromWhere(level, at, shift) >= 0;
  let left = [...open.keys()].filter((at) => open[at] && !shifts.some((shift) => isFilled(at, shift)));
  const step = Math.max(w, h) / 20;
  const side = 39;
  const grid = Array.from({ length: side ** 2 }, (_, at): Shift => {
    const [x, y] = [(at % side) - (side >> 1), Math.floor(at / side) - (side >> 1)];
    return [Math.round(x * step), Math.round(y * step)];
  });
  while (left.length && shifts.length < evenMore) {
    const some = left.filter((_, at) => at % Math.ceil(left.length / 60) === 0);
    let [best, count] = [grid[0] as Shift, 0];
    for (const shift of grid) {
      const reached = some.filter((at) => isFilled(at, shift)).length / (1 + Math.abs(shift[1] / h));
      if (reached > count) [best, count] = [shift, reached];
    }
    if (!count) break;
    shifts.push(best);
    left = left.filter((at) => !isFilled(at, best));
  }
  return shifts;
}

/**
 * The ways in which a photo repeats itself, most of all near its hole: walls, floors, horizons and rails go on in them. And how
 * rare each patch is.
 */
export function shiftsFor(level: Level, near: Float32Array): { shifts: Shift[]; rare: Float32Array } {
  const { w, h } = level;
  const { sources, places, rare } = seenAgain(level);
  const wide = 2 * w + 1;
  const counts = new Float32Array(wide * (2 * h + 1));
  const spread = [-wide - 1, -wide, 1 - wide, -1, 0, 1, wide - 1, wide, wide + 1];
  const weights = [1, 2, 1, 2, 4, 2, 1, 2, 1];
  for (const at of sources) {
    const to = places[at] as number;
    const [dx, dy] = [(to % w) - (at % w), Math.floor(to / w) - Math.floor(at / w)];
    const weight = (0.15 + (near[at] as number)) / (1 + (rare[at] as number) / 20_000);
    for (const way of [1, -1])
      for (const [turn, step] of spread.entries()) {
        const spot = (way * dy + h) * wide + way * dx + w + step;
        counts[spot] = (counts[spot] ?? 0) + weight * (weights[turn] as number);
      }
  }
  const isPeak = (own: number, at: number) =>
    own > 0 && spread.every((step) => (counts[at + step] ?? 0) < own || (counts[at + step] === own && step <= 0));
  const peaks = [...counts.keys()].filter((at) => isPeak(counts[at] as number, at));
  peaks.sort((a, b) => (counts[b] as number) - (counts[a] as number));
  const shifts = peaks.slice(0, most).map((at): Shift => [(at % wide) - w, Math.floor(at / wide) - h]);
  return { shifts: completed(level, shifts), rare };
}
