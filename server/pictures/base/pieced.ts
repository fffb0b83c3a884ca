import { type Level, parts, reach } from './patches.ts';
import { mean } from './planes.ts';
import { besideOf, neighbours, partedIn } from './seams.ts';
import { fromWhere, type Shift } from './shifts.ts';

/** What a hole is filled from. */
export interface Ground {
  level: Level;
  /** How rare each patch is. */
  rare: Float32Array;
  /** The things in whose frames each pixel lies, as bits. */
  frames: Int32Array;
}

export interface Pieced {
  /** For each pixel of the hole where it comes from, else -1. */
  places: Int32Array;
  /** By which shift, for each pixel of the hole, else -1. */
  chosen: Int16Array;
  /** How badly it fits, for each pixel of the hole's edge. */
  strain: number;
}

/** What it costs that nothing is known somewhere, that a thing is copied out of its frame, and that a pixel stays empty. */
const [unknown, outOfFrame, empty] = [150, 60, 100_000];

/** What it may cost that something is only seen once: a second picture frame would stand there. */
const mostRare = 130;
/** What a single pixel may add to the strain. */
const mostStrain = 3000;

/** What is seen straight beside a hole's pixels, across and down, where it is of the same kind. */
function sidesOf({ w, h, open, kind }: Level, inside: readonly number[]): Int32Array {
  const sides = new Int32Array(inside.length * 4).fill(-1);
  for (const [way, step] of [-1, 1, -w, w].entries())
    for (const [turn, at] of inside.entries()) {
      let next = at + step;
      const isSeen = () => next >= 0 && next < w * h && (way > 1 || Math.floor(next / w) === Math.floor(at / w));
      while (isSeen() && open[next]) next += step;
      if (isSeen() && kind[next] === kind[at]) sides[turn * 4 + way] = next;
    }
  return sides;
}

/** How unlike a pixel's surroundings are to what is seen straight beside a pixel of the hole. */
function strangeness(level: Level, inside: readonly number[]) {
  const { w, h, look, open } = level;
  const sides = sidesOf(level, inside);
  const known = new Float32Array(open).map((on) => 1 - on);
  const shares = mean(known, w, h, reach);
  const calm = new Float32Array(look.length);
  for (let part = 0; part < parts; part++) {
    const own = known.map((on, at) => on * (look[at * parts + part] as number));
    for (const [at, value] of mean(own, w, h, reach).entries())
      calm[at * parts + part] = value / Math.max(0.01, shares[at] as number);
  }
  return (turn: number, from: number): number => {
    let least = 200;
    for (let way = 0; way < 4; way++) {
      const side = sides[turn * 4 + way] as number;
      if (side < 0) continue;
      // Floors, walls and skies lie above each other.
      let sum = way < 2 ? 0 : 15;
      for (let part = 0; part < parts; part++)
        sum += Math.abs((calm[side * parts + part] as number) - (calm[from * parts + part] as number));
      if (sum < least) least = sum;
    }
    return least === 200 ? 0 : least;
  };
}

/**
 * Fills a hole with a few pieces of the photo, each moved as a whole, along the seams that show least. `begun`: the shift with
 * which each pixel begins; only the seams are looked at again then.
 */
export function pieced(ground: Ground, shifts: readonly Shift[], begun?: Int16Array): Pieced {
  const { level, rare, frames } = ground;
  const { w, h, look, open, kind } = level;
  const inside = [...open.keys()].filter((at) => open[at]);
  const count = inside.length;
  const beside = neighbours(inside, w, w * h);
  const isRim = Uint8Array.from(inside, (at) => Number(besideOf(at, w, w * h).some((next) => open[next] === 0)));

  const unlike = (a: number, b: number) => {
    if (a < 0 || b < 0) return unknown;
    let sum = 0;
    for (let part = 0; part < parts; part++)
      sum += Math.abs((look[a * parts + part] as number) - (look[b * parts + part] as number));
    return sum;
  };
  const from = shifts.map((shift) => Int32Array.from(inside, (at) => fromWhere(level, at, shift)));
  const strange = strangeness(level, inside);
  /** How unlike the photo around a pixel of the hole's edge is to what a shift would put there. */
  const offEdge = (at: number, [dx, dy]: Shift) => {
    const [x, y] = [at % w, Math.floor(at / w)];
    let [off, all] = [0, 0];
    for (let v = Math.max(0, y - reach); v <= Math.min(h - 1, y + reach); v++)
      for (let u = Math.max(0, x - reach); u <= Math.min(w - 1, x + reach); u++) {
        const next = v * w + u;
        if (open[next] || kind[next] !== kind[at]) continue;
        const weight = 1 / ((u - x) ** 2 + (v - y) ** 2);
        const isIn = u + dx >= 0 && u + dx < w && v + dy >= 0 && v + dy < h;
        const there = next + dy * w + dx;
        off += weight * (isIn && !open[there] ? unlike(next, there) : unknown);
        all += weight;
      }
    return all && off / all;
  };
  const costOf = (turn: number, one: number) => {
    const place = (from[one] as Int32Array)[turn] as number;
    if (place < 0) return empty;
    const at = inside[turn] as number;
    const [across, down] = shifts[one] as Shift;
    const far = 12 * Math.abs(across / w) + 40 * Math.abs(down / h) + 400 * (down / h) ** 2;
    const isOut = (frames[place] as number) & ~(frames[at] as number);
    const unlikely = far + Math.min(mostRare, (rare[place] as number) / 1500) + 0.3 * strange(turn, place);
    // On the finer copy a pixel is a quarter of one, but its seams are half as long.
    const sum = (unlikely + (isOut ? outOfFrame : 0)) / (begun ? 2 : 1);
    return Math.round(sum + (isRim[turn] ? 6 * offEdge(at, shifts[one] as Shift) : 0));
  };
  const seam = (p: number, q: number, a: number, b: number) => {
    if (a === b) return 0;
    // Where two kinds meet, an edge is right.
    if (kind[inside[p] as number] !== kind[inside[q] as number]) return 10;
    const [one, other] = [from[a] as Int32Array, from[b] as Int32Array];
    return 3 + unlike(one[p] as number, other[p] as number) + unlike(one[q] as number, other[q] as number);
  };

  const chosen = Int16Array.from(inside, (at) => begun?.[at] ?? -1);
  const isFree = new Uint8Array(count).fill(1);
  if (begun) {
    const edges = new Float32Array(w * h);
    for (const [turn, at] of inside.entries())
      for (let way = 0; way < 4; way++) {
        const next = beside[turn * 4 + way] as number;
        if (next < 0 || chosen[next] !== chosen[turn]) edges[at] = 1;
      }
    const near = mean(edges, w, h, 5);
    for (const [turn, at] of inside.entries()) isFree[turn] = (near[at] as number) > 1e-4 ? 1 : 0;
  }
  const costs = shifts.map((_, one) => {
    const own = new Int32Array(count);
    for (let turn = 0; turn < count; turn++) if (isFree[turn]) own[turn] = costOf(turn, one);
    return own;
  });
  for (let turn = 0; turn < count; turn++) {
    const start = chosen[turn] as number;
    if (start >= 0 && ((from[start] as Int32Array)[turn] as number) >= 0) continue;
    isFree[turn] = 1;
    let least = Number.POSITIVE_INFINITY;
    for (let one = 0; one < shifts.length; one++) {
      const cost = ((costs[one] as Int32Array)[turn] as number) || costOf(turn, one);
      (costs[one] as Int32Array)[turn] = cost;
      if (cost < least) [least, chosen[turn]] = [cost, one];
    }
  }

  /** Pixels that may change, and those beside them. */
  const isNear = isFree.slice();
  for (let spot = 0; spot < count * 4; spot++)
    if (isFree[spot >> 2] && (beside[spot] as number) >= 0) isNear[beside[spot] as number] = 1;
  const changed = new Float64Array(count);

  /** Gives each pixel the choice between the shift that it has and another one, all at once. */
  const offer = (one: number): boolean => {
    const [cost, bonds] = [new Int32Array(count), new Int32Array(count * 4)];
    const [wanted, there] = [costs[one] as Int32Array, from[one] as Int32Array];
    for (let p = 0; p < count; p++)
      if (isNear[p]) changed[p] = unlike((from[chosen[p] as number] as Int32Array)[p] as number, there[p] as number);
    for (let p = 0; p < count; p++) {
      const old = chosen[p] as number;
      if (isFree[p]) cost[p] = (cost[p] as number) + (wanted[p] as number) - ((costs[old] as Int32Array)[p] as number);
      for (let way = 1; way < 4; way += 2) {
        const q = beside[p * 4 + way] as number;
        if (q < 0 || !(isFree[p] || isFree[q])) continue;
        const next = chosen[q] as number;
        let [now, after, before] = [0, 0, 0];
        if (old !== next) {
          now = seam(p, q, old, next);
          if (isFree[p]) after = seam(p, q, one, next);
          if (isFree[q]) before = seam(p, q, old, one);
        } else if (old !== one) {
          // Within a piece, which is nearly everywhere, both seams would be the same.
          const isEdge = kind[inside[p] as number] !== kind[inside[q] as number];
          const torn = isEdge ? 10 : 3 + (changed[p] as number) + (changed[q] as number);
          if (isFree[p]) after = torn;
          if (isFree[q]) before = torn;
        }
        if (isFree[p]) cost[p] = (cost[p] as number) + after - now;
        if (isFree[q]) cost[q] = (cost[q] as number) + (isFree[p] ? -after : before - now);
        if (isFree[p] && isFree[q]) bonds[p * 4 + way] = Math.max(0, after + before - now);
      }
    }
    let isBetter = false;
    for (const [turn, side] of partedIn(beside, bonds, cost).entries())
      if (side && chosen[turn] !== one) {
        chosen[turn] = one;
        isBetter = true;
      }
    return isBetter;
  };
  // What nobody wanted the first time is hardly wanted later.
  let offered = [...shifts.keys()];
  for (let sweep = begun ? 1 : 0; sweep < 3; sweep++) {
    let isBetter = false;
    for (const one of offered) isBetter = offer(one) || isBetter;
    if (!isBetter) break;
    const used = new Set(chosen);
    offered = offered.filter((one) => used.has(one));
  }

  const [places, all] = [new Int32Array(w * h).fill(-1), new Int16Array(w * h).fill(-1)];
  let [strain, edge] = [0, 0];
  for (const [turn, at] of inside.entries()) {
    const own = chosen[turn] as number;
    all[at] = own;
    places[at] = (from[own] as Int32Array)[turn] as number;
    // A few pixels that stay empty tell nothing about the others.
    strain += Math.min(mostStrain, isFree[turn] ? ((costs[own] as Int32Array)[turn] as number) : costOf(turn, own));
    edge += isRim[turn] as number;
    for (let way = 1; way < 4; way += 2) {
      const next = beside[turn * 4 + way] as number;
      if (next >= 0) strain += seam(turn, next, own, chosen[next] as number);
    }
  }
  return { places, chosen: all, strain: strain / Math.max(1, edge) };
}
