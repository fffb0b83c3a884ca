import { smooth } from '../../../art/kit/color.ts';
import type { Size } from '../../../art/kit/picture.ts';
import { clouds } from '../../../art/kit/random.ts';
import type { Head } from './head.ts';

/** Where a hat ends below, along the line of the eyes: what is farther down comes out from under it. */
export interface Edge {
  /** Where it is measured from, and which way is down for the head. */
  x: number;
  y: number;
  down: readonly [number, number];
  first: number;
  lows: Float32Array;
  scale: number;
}

/** `cover` and `behind` are of a part of the photo that begins at `left` and `top`. */
export function edgeOf(
  cover: (at: number) => number,
  { left, top, width, height }: Size & { left: number; top: number },
  head: Head,
): Edge | undefined {
  const { x, y, scale, axes } = head;
  const long = Math.hypot(axes[1][0], axes[1][1]) || 1;
  const down = [-axes[1][0] / long, axes[1][1] / long] as const;
  const reach = Math.ceil(40 * scale);
  const lows = new Float32Array(reach * 2).fill(Number.NEGATIVE_INFINITY);
  let [first, last] = [reach * 2, 0];
  for (let at = 0; at < width * height; at++) {
    if (cover(at) < 0.5) continue;
    const [dx, dy] = [(at % width) + left - x, Math.floor(at / width) + top - y];
    const across = Math.round(dx * down[1] - dy * down[0]) + reach;
    if (across < 0 || across >= lows.length) continue;
    first = Math.min(first, across);
    last = Math.max(last, across);
    lows[across] = Math.max(lows[across] as number, dx * down[0] + dy * down[1]);
  }
  if (last <= first) return undefined;
  // Wide hair comes out beside a hat and falls down in a curve, lock by lock, or it would be a shelf.
  const [start, end] = [first + Math.round(0.4 * scale), last - Math.round(0.4 * scale)];
  for (const [from, step] of [
    [start, -1],
    [end, 1],
  ] as const)
    for (let at = from; at >= 0 && at < lows.length; at += step) {
      const far = Math.abs(at - from) / scale;
      const lock = Math.min(1, far / 2) * (clouds(far * 1.3, step * 5, 3, 3) - 0.5);
      lows[at] = (lows[from] as number) + scale * (0.25 * far + 0.1 * far ** 2 + 1.6 * lock);
    }
  for (let at = start; at <= end; at++) if (lows[at] === Number.NEGATIVE_INFINITY) lows[at] = lows[at - 1] as number;
  // Without the steps of single pixels.
  const sums = new Float64Array(lows.length + 1);
  for (let at = 0; at < lows.length; at++) sums[at + 1] = (sums[at] as number) + (lows[at] as number);
  const wide = Math.max(1, Math.round(0.35 * scale));
  const even = lows.map((_, at) => {
    const [from, to] = [Math.max(0, at - wide), Math.min(lows.length, at + wide + 1)];
    return ((sums[to] as number) - (sums[from] as number)) / (to - from);
  });
  return { x, y, down, first: -reach, lows: even, scale };
}

/** 1 well below the hat's edge, 0 above it. */
export function belowAt({ x, y, down, first, lows, scale }: Edge, px: number, py: number): number {
  const [dx, dy] = [px - x, py - y];
  const across = Math.max(0, Math.min(lows.length - 1.001, dx * down[1] - dy * down[0] - first));
  const [at, share] = [Math.floor(across), across % 1];
  const low = (lows[at] as number) * (1 - share) + (lows[at + 1] as number) * share;
  return smooth(-0.25 * scale, 0.25 * scale, dx * down[0] + dy * down[1] - low);
}
