import type { Mask } from '../base/photo.ts';
import { pieces } from '../base/planes.ts';

/** The lightest value within a square around each pixel. */
function lightest(plane: Float32Array, w: number, h: number, r: number): Float32Array {
  const [size, wide] = [2 * r + 1, w + 2 * r];
  const most = new Float32Array(wide * (h + 2 * r)).fill(Number.NEGATIVE_INFINITY);
  for (let y = 0; y < h; y++) most.set(plane.subarray(y * w, y * w + w), (y + r) * wide + r);
  const join = (far: number) => {
    for (let at = 0; at + far < most.length; at++)
      if ((most[at + far] as number) > (most[at] as number)) most[at] = most[at + far] as number;
  };
  for (const step of [1, wide]) {
    // Each place knows what is lightest from there on, over a length that doubles; two such lengths make the whole.
    let long = 1;
    for (; long * 2 <= size; long *= 2) join(long * step);
    join((size - long) * step);
  }
  const out = new Float32Array(w * h);
  for (let y = 0; y < h; y++) out.set(most.subarray(y * wide, y * wide + w), y * w);
  return out;
}

/** How much lighter each pixel is than what is wider than so many pixels. */
export function above(light: Float32Array, w: number, h: number, r: number): Float32Array {
  const darkest = lightest(
    light.map((value) => -value),
    w,
    h,
    r,
  );
  const without = lightest(
    darkest.map((value) => -value),
    w,
    h,
    r,
  );
  return light.map((value, at) => value - (without[at] as number));
}

/**
 * Much longer than wide. What is straight up or across is a frame or a blind, unless it goes through the whole photo, or is known
 * to be of the colour of paper.
 */
export function isScratch(piece: readonly number[], w: number, longest: number, isPaper = false): boolean {
  let [left, right, top, bottom] = [w, 0, Number.POSITIVE_INFINITY, 0];
  for (const at of piece) {
    const [x, y] = [at % w, Math.floor(at / w)];
    [left, right, top, bottom] = [Math.min(left, x), Math.max(right, x), Math.min(top, y), Math.max(bottom, y)];
  }
  const long = Math.hypot(right - left, bottom - top);
  const slant = Math.min(right - left, bottom - top);
  const isThrough = long > longest * 0.7;
  return (
    long > longest / 22 &&
    piece.length / long < longest / (isThrough ? 70 : 160) &&
    (isPaper || slant > long / 12 || isThrough)
  );
}

/** Several lines side by side are stripes of cloth, strings or a fence. */
export function withoutStripes(lines: readonly number[][], w: number, longest: number): number[][] {
  const seen = lines.map((piece) => {
    const [first, last] = [piece[0] as number, piece.reduce((low, at) => Math.max(low, at), 0)];
    const [dx, dy] = [(last % w) - (first % w), Math.floor(last / w) - Math.floor(first / w)];
    return { x: (first % w) + dx / 2, y: Math.floor(first / w) + dy / 2, angle: Math.atan2(dy, dx) };
  });
  return lines.filter((_, own) => {
    const { x, y, angle } = seen[own] as (typeof seen)[0];
    const beside = seen.filter((other) => {
      const [dx, dy] = [other.x - x, other.y - y];
      // What goes on in one line is the same scratch.
      const isBeside = Math.abs(dx * Math.sin(angle) - dy * Math.cos(angle)) > longest / 250;
      return isBeside && Math.hypot(dx, dy) < longest / 8 && Math.abs(Math.sin(other.angle - angle)) < 0.1;
    });
    return beside.length < 3;
  });
}

/** How much the light differs all around a spot. */
export function unrest(
  piece: readonly number[],
  light: Float32Array,
  isSpot: Uint8Array,
  w: number,
  step: number,
): number {
  const around = piece
    .flatMap((at) => [-1, 1, -w, w, -w - 1, w + 1, -w + 1, w - 1].map((way) => at + way * step))
    .filter((at) => isSpot[at] === 0)
    .map((at) => light[at] as number)
    .sort((a, b) => a - b);
  return (around[Math.floor(around.length * 0.85)] ?? 0) - (around[Math.floor(around.length * 0.15)] ?? 0);
}

/** Specks on calm ground that are lighter than it, or darker with `light` the other way round. Buttons are larger. */
export function dustIn(light: Float32Array, feature: Mask, w: number, h: number, step: number): number[] {
  const longest = Math.max(w, h);
  const over = above(light, w, h, Math.ceil(longest / 150));
  const isSpeck = new Uint8Array(over.map((value, at) => (value > 22 && !feature[at] ? 1 : 0)));
  const largest = 4 + (longest / 150) ** 2;
  return pieces(isSpeck, w)
    .filter(({ length }) => length > 1 && length < largest)
    .filter((piece) => unrest(piece, light, isSpeck, w, step) < 22)
    .flat();
}
