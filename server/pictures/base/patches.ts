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

/** The middles of patches that are known altogether. */
export function sourcesOf({ w, h, open }: Level): number[] {
  const near = mean(new Float32Array(open), w, h, reach);
  return [...near.keys()].filter((at) => !open[at] && (near[at] as number) < 1e-6);
}

/** What a pixel costs that one of two patches doesn't have. */
const missing = 4000;

/** How unlike two whole patches are. From another height of the photo one is less likely to fit. */
export function comparing({ w, h, look, kind }: Level) {
  return (at: number, to: number, limit: number): number => {
    const x = at % w;
    const y = (at - x) / w;
    const u = to % w;
    const v = (to - u) / w;
    let sum = 30_000 * ((u - x) / w) ** 2 + 40_000 * ((v - y) / h) ** 2;
    const [left, right] = [Math.max(-reach, -x, -u), Math.min(reach, w - 1 - x, w - 1 - u)];
    const [top, bottom] = [Math.max(-reach, -y, -v), Math.min(reach, h - 1 - y, h - 1 - v)];
    for (let dy = top; dy <= bottom && sum <= limit; dy++)
      for (let dx = left; dx <= right; dx++) {
        const a = at + dy * w + dx;
        const b = to + dy * w + dx;
        if (kind[a] !== kind[b]) {
          sum += missing;
          continue;
        }
        for (let part = 0; part < parts; part++) {
          const difference = (look[a * parts + part] as number) - (look[b * parts + part] as number);
          sum += difference * difference;
        }
      }
    const seen = (right - left + 1) * (bottom - top + 1);
    return sum + missing * ((2 * reach + 1) ** 2 - seen);
  };
}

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
