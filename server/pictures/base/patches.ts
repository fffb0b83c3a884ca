import type { Photo } from './photo.ts';
import { lightness, mean } from './planes.ts';

/** Patches are squares of 2 reach + 1 pixels. */
export const reach = 3;
/** What a pixel is told by: its colour, and how rough the photo is around it, across and down. */
export const parts = 5;

export interface Level {
  w: number;
  h: number;
  look: Float32Array;
  /** 1 where something has to be filled in. */
  open: Uint8Array;
  /** What each pixel belongs to, such as the ground or somebody's clothes. It is only filled from its like. */
  kind: Uint8Array;
}

/** Without its roughness, calm water passes for a calm wall, and a blurred tree for either. */
export function levelOf({ data, width: w, height: h }: Photo, open: Uint8Array, kind: Uint8Array): Level {
  const look = new Float32Array(w * h * parts);
  const known = new Float32Array(open).map((value, at) => (value || open[at + 1] || open[at + w] ? 0 : 1));
  const share = mean(known, w, h, 6);
  const rough = [1, w].map((step) =>
    mean(
      known.map((on, at) =>
        on && at + step < known.length ? Math.abs(lightness(data, (at + step) * 3) - lightness(data, at * 3)) : 0,
      ),
      w,
      h,
      6,
    ),
  );
  for (let at = 0; at < w * h; at++) {
    for (let part = 0; part < 3; part++) look[at * parts + part] = data[at * 3 + part] as number;
    for (const [part, plane] of rough.entries())
      look[at * parts + 3 + part] = (4 * (plane[at] as number)) / Math.max(0.02, share[at] as number);
  }
  return { w, h, look, open, kind };
}

export function half({ w, h, look, open, kind }: Level): Level {
  const [W, H] = [w >> 1, h >> 1];
  const [isOpen, kinds] = [new Uint8Array(W * H), new Uint8Array(W * H)];
  const out = { w: W, h: H, look: new Float32Array(W * H * parts), open: isOpen, kind: kinds };
  for (let y = 0; y < H; y++)
    for (let x = 0; x < W; x++) {
      const four = [0, 1, w, w + 1].map((step) => y * 2 * w + x * 2 + step);
      const known = four.filter((at) => !open[at]);
      const from = known.length ? known : four;
      isOpen[y * W + x] = known.length < 4 ? 1 : 0;
      kinds[y * W + x] = kind[four.find((at) => open[at]) ?? (four[0] as number)] as number;
      for (let part = 0; part < parts; part++)
        out.look[(y * W + x) * parts + part] =
          from.reduce((sum, at) => sum + (look[at * parts + part] as number), 0) / from.length;
    }
  return out;
}

/**
 * The middles of patches that may be copied: they are known themselves, and `lacking` is the most of a patch that may not be.
 * On a small copy there are often no whole ones between people and a photo's edge, and a floor or a wall that is only seen
 * there would be lost.
 */
export function sourcesOf({ w, h, open }: Level, lacking = 0.5): number[] {
  const near = mean(new Float32Array(open), w, h, reach);
  return [...near.keys()].filter((at) => !open[at] && (near[at] as number) <= lacking);
}

/** What a pixel costs that one of two patches doesn't have. */
const missing = 4000;
/** What it costs to take after something else than one belongs to: only where nothing of it is left. */
const another = 1e7;

/**
 * How unlike two patches are; `trust` says how surely each pixel of the first is known. From another height of the photo a
 * patch is less likely.
 */
export function comparing({ w, h, look, open, kind }: Level, trust: Float32Array, height = 100_000) {
  return (at: number, to: number, limit: number): number => {
    const x = at % w;
    const y = (at - x) / w;
    const u = to % w;
    const v = (to - u) / w;
    const isOther = kind[at] === kind[to] ? 0 : another;
    const far = isOther + 30_000 * ((u - x) / w) ** 2 + height * ((v - y) / h) ** 2;
    if (far > limit) return far;
    let sum = 0;
    let seen = 0;
    let all = 0;
    const [left, right] = [Math.max(-reach, -x), Math.min(reach, w - 1 - x)];
    const [top, bottom] = [Math.max(-reach, -y), Math.min(reach, h - 1 - y)];
    for (let dy = top; dy <= bottom; dy++) {
      const isRow = v + dy >= 0 && v + dy < h;
      for (let dx = left; dx <= right; dx++) {
        const a = at + dy * w + dx;
        const sure = trust[a] as number;
        all += sure;
        const b = to + dy * w + dx;
        if (!isRow || u + dx < 0 || u + dx >= w || open[b] || kind[a] !== kind[b]) continue;
        seen += sure;
        let off = 0;
        for (let part = 0; part < parts; part++) {
          const difference = (look[a * parts + part] as number) - (look[b * parts + part] as number);
          off += difference * difference;
        }
        sum += sure * off;
      }
      if (far + sum > limit) return far + sum;
    }
    return far + (sum * all) / Math.max(seen, 0.01) + missing * (all - seen);
  };
}

/** What it costs to come from another place than a neighbour. */
const apartness = 2000;

interface Search {
  /** Patches that look for one like them. */
  targets: readonly number[];
  /** 1 where a patch may be taken from. */
  whole: Uint8Array;
  /** What each has found, and how unlike it is. */
  places: Int32Array;
  costs: Float32Array;
}

/** Chance that is the same every time. */
export function chance(): () => number {
  let seed = 1;
  return () => {
    seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0;
    return seed / 4294967296;
  };
}

/** Patches look around where their neighbours have found something, and here and there. */
export function search(
  { w, h }: Level,
  { targets, whole, places, costs }: Search,
  unlike: (at: number, to: number, limit: number) => number,
  random: () => number,
): void {
  const attempt = (at: number, to: number) => {
    if (to < 0 || to >= w * h || !whole[to] || to === places[at]) return;
    const cost = unlike(at, to, costs[at] as number);
    if (cost >= (costs[at] as number)) return;
    costs[at] = cost;
    places[at] = to;
  };
  for (const at of targets) costs[at] = unlike(at, places[at] as number, Number.POSITIVE_INFINITY);
  for (let pass = 0; pass < 3; pass++) {
    const step = pass % 2 ? 1 : -1;
    for (let turn = 0; turn < targets.length; turn++) {
      const at = targets[step < 0 ? turn : targets.length - 1 - turn] as number;
      if ((places[at + step] as number) >= 0) attempt(at, (places[at + step] as number) - step);
      if ((places[at + step * w] as number) >= 0) attempt(at, (places[at + step * w] as number) - step * w);
      for (let far = Math.max(w, h); far >= 1; far /= 2) {
        const x = Math.round(((places[at] as number) % w) + (random() * 2 - 1) * far);
        const y = Math.round(Math.floor((places[at] as number) / w) + (random() * 2 - 1) * far);
        if (x >= 0 && y >= 0 && x < w && y < h) attempt(at, y * w + x);
      }
    }
  }
}

/**
 * Lets patches take after their neighbours, if that costs little more: a few large pieces look like a photo, many small ones
 * like a blur.
 */
export function settle(
  { w, h }: Level,
  { targets, whole, places, costs }: Search,
  unlike: (at: number, to: number, limit: number) => number,
): void {
  const steps = [-1, 1, -w, w];
  const strangers = (at: number, to: number) => {
    let count = 0;
    for (const step of steps) {
      const next = places[at + step] ?? -1;
      if (next >= 0 && next !== to + step) count++;
    }
    return count * apartness;
  };
  for (let sweep = 0; sweep < 6; sweep++)
    for (let turn = 0; turn < targets.length; turn++) {
      const at = targets[sweep % 2 ? targets.length - 1 - turn : turn] as number;
      let best = (costs[at] as number) + strangers(at, places[at] as number);
      for (const step of steps) {
        const to = (places[at + step] ?? -1) - step;
        if ((places[at + step] ?? -1) < 0 || to < 0 || to >= w * h || !whole[to] || to === places[at]) continue;
        const alone = strangers(at, to);
        const cost = alone < best ? unlike(at, to, best - alone) : best;
        if (cost + alone >= best) continue;
        best = cost + alone;
        costs[at] = cost;
        places[at] = to;
      }
    }
}
