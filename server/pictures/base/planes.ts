import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';
import type { Area, Mask, Photo } from './photo.ts';

export const lightness = (data: ArrayLike<number>, at: number) =>
  (data[at] as number) * 0.299 + (data[at + 1] as number) * 0.587 + (data[at + 2] as number) * 0.114;

/** The value in the middle of many. */
export const middleOf = (values: readonly number[]): number => sorted(values)[values.length >> 1] ?? 0;

/** The smallest first. An array of plain numbers asks a function about every pair. */
export const sorted = (values: readonly number[]): Float64Array => new Float64Array(values).sort();

// The planes' own `map`, and still more `from`, call a function for each pixel: that takes ten times as long as a loop.

/** How far each value is on its way between two. */
export function ramp(plane: Float32Array, from: number, to: number): Float32Array {
  const out = new Float32Array(plane.length);
  for (let at = 0; at < out.length; at++) out[at] = smooth(from, to, plane[at] as number);
  return out;
}

export function times(a: Float32Array, b: Float32Array): Float32Array {
  const out = new Float32Array(a.length);
  for (let at = 0; at < out.length; at++) out[at] = (a[at] as number) * (b[at] as number);
  return out;
}

/** What a mask leaves open. */
export function restOf(mask: Float32Array): Float32Array {
  const out = new Float32Array(mask.length);
  for (let at = 0; at < out.length; at++) out[at] = 1 - (mask[at] as number);
  return out;
}

/** Marks what is larger. */
export function above(plane: Float32Array, least: number): Uint8Array {
  const out = new Uint8Array(plane.length);
  for (let at = 0; at < out.length; at++) out[at] = Number((plane[at] as number) > least);
  return out;
}

/** Mean over a square of 2 r + 1 pixels around each pixel; its size costs nothing. */
export function mean(plane: Float32Array, w: number, h: number, radius: number): Float32Array {
  const r = Math.max(1, Math.round(radius));
  const out = new Float32Array(w * h);
  /** Of each column what lies within reach of the row; beside the plane there is nothing. */
  const sums = new Float64Array(w + 2 * r + 1);
  const first = r + 1;
  const shares = new Float64Array(w).map((_, x) => 1 / (Math.min(w - 1, x + r) - Math.max(0, x - r) + 1));
  for (let y = 0; y < Math.min(r, h); y++)
    for (let x = 0; x < w; x++) sums[first + x] = (sums[first + x] as number) + (plane[y * w + x] as number);
  for (let y = 0; y < h; y++) {
    const [next, last, start] = [(y + r) * w, (y - first) * w, y * w];
    if (y + r < h && y > r)
      for (let x = 0; x < w; x++)
        sums[first + x] = (sums[first + x] as number) + (plane[next + x] as number) - (plane[last + x] as number);
    else if (y + r < h)
      for (let x = 0; x < w; x++) sums[first + x] = (sums[first + x] as number) + (plane[next + x] as number);
    else if (y > r)
      for (let x = 0; x < w; x++) sums[first + x] = (sums[first + x] as number) - (plane[last + x] as number);
    const share = 1 / (Math.min(h - 1, y + r) - Math.max(0, y - r) + 1);
    let sum = 0;
    for (let x = 0; x < r; x++) sum += sums[first + x] as number;
    for (let x = 0; x < w; x++) {
      sum += (sums[x + r + first] as number) - (sums[x] as number);
      out[start + x] = sum * share * (shares[x] as number);
    }
  }
  return out;
}

/** A soft blur: three means. */
export function soften(plane: Float32Array, w: number, h: number, radius: number): Float32Array {
  if (radius < 1) return plane.slice();
  // A wide blur has no detail: a small copy does, and takes a part of the time.
  const by = Math.floor(radius / 4);
  if (by > 1 && Math.min(w, h) > 8 * by) {
    const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
    return stretched(soften(shrunk(plane, w, h, by), sw, sh, radius / by), w, h, by);
  }
  const r = radius / 1.7;
  return mean(mean(mean(plane, w, h, r), w, h, r), w, h, r);
}

/** A plane of so many values a pixel, seen in a mirror. */
export function inMirror<Plane extends Float32Array | Uint8ClampedArray>(
  plane: Plane,
  width: number,
  values = 1,
): Plane {
  const out = plane.slice() as Plane;
  for (let at = 0; at < plane.length / values; at++) {
    const from = at - 2 * (at % width) + width - 1;
    for (let value = 0; value < values; value++) out[at * values + value] = plane[from * values + value] as number;
  }
  return out;
}

/** Goes on from places to those beside them, as far as it may. All of them are in `places` in the end, and marked as found. */
export function flood(places: number[], found: Uint8Array | Mask, w: number, goesOn: Step): void {
  for (let next = 0; next < places.length; next++) {
    const at = places[next] as number;
    const x = at % w;
    for (let way = 0; way < 4; way++) {
      const beside = way === 0 ? (x > 0 ? at - 1 : at) : way === 1 ? (x < w - 1 ? at + 1 : at) : at + (way * 2 - 5) * w;
      if (found[beside] !== 0 || !goesOn(at, beside)) continue;
      found[beside] = 1;
      places.push(beside);
    }
  }
}
type Step = (at: number, beside: number) => boolean;

/** Joined pixels of a mask, one list for each piece. */
export function pieces(mask: Uint8Array, w: number): number[][] {
  const left = mask.slice();
  const found: number[][] = [];
  for (let start = 0; start < left.length; start++) {
    if (!left[start]) continue;
    left[start] = 0;
    const piece = [start];
    for (let next = 0; next < piece.length; next++) {
      const from = piece[next] as number;
      const x = from % w;
      // One row's end doesn't touch the next one's beginning.
      const [first, last] = [x > 0 ? -1 : 0, x < w - 1 ? 1 : 0];
      for (let row = from - w; row <= from + w; row += w)
        for (let at = row + first; at <= row + last; at++)
          if (left[at]) {
            left[at] = 0;
            piece.push(at);
          }
    }
    found.push(piece);
  }
  return found;
}

/** Where a mask holds more than `least`, with so much room around it; nothing where it never does. */
export function areaOf(mask: Mask, { width, height }: Size, room: number, least = 0.01): Area | undefined {
  let [left, top, right, bottom] = [width, height, -1, -1];
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < least) continue;
    const [x, y] = [at % width, Math.floor(at / width)];
    if (x < left) left = x;
    if (x > right) right = x;
    if (y < top) top = y;
    bottom = y;
  }
  if (right < 0) return;
  const [x, y] = [Math.max(0, Math.floor(left - room)), Math.max(0, Math.floor(top - room))];
  return {
    left: x,
    top: y,
    width: Math.min(width, Math.ceil(right + room) + 1) - x,
    height: Math.min(height, Math.ceil(bottom + room) + 1) - y,
  };
}

/** A part of a mask that is so many pixels wide. */
export function partOf(mask: Mask, across: number, { left, top, width, height }: Area): Mask {
  const part = new Float32Array(width * height);
  for (let y = 0; y < height; y++) {
    const from = (y + top) * across + left;
    part.set(mask.subarray(from, from + width), y * width);
  }
  return part;
}

/** How wide a stroke is: a line has much edge for its area. */
export function strokeWidth(area: Mask, w: number): number {
  let [all, edge] = [0, 1];
  for (let at = 0; at < area.length - w; at++) {
    const own = (area[at] as number) > 0.5;
    if (own) all++;
    if (own !== (area[at + 1] as number) > 0.5 || own !== (area[at + w] as number) > 0.5) edge++;
  }
  return (2 * all) / edge;
}

/** Widens a mask by so many pixels, or narrows it when negative; the new edge is soft. */
export function grow(mask: Mask, w: number, h: number, pixels: number): Mask {
  if (pixels === 0) return mask.slice();
  const near = soften(mask, w, h, Math.abs(pixels) * 1.5);
  return pixels > 0 ? ramp(near, 0.02, 0.2) : ramp(near, 0.8, 0.98);
}

/** One colour of a photo as numbers from 0 to 1. */
export function colourPlane({ data, width, height }: Photo, part: number): Float32Array {
  const plane = new Float32Array(width * height);
  for (let at = 0; at < plane.length; at++) plane[at] = (data[at * 3 + part] as number) / 255;
  return plane;
}

/** For each pixel how a mask follows from the three colours around it: a share of each, and what is added. */
export function following(colours: readonly Mask[], w: number, h: number, radius: number, calm: number) {
  const m = (plane: Float32Array) => mean(plane, w, h, radius);
  const [r, g, b] = colours as [Mask, Mask, Mask];
  const [mr, mg, mb] = [m(r), m(g), m(b)];
  // How colours change together, and the other way round.
  const inverse = [
    m(times(r, r)),
    m(times(r, g)),
    m(times(r, b)),
    m(times(g, g)),
    m(times(g, b)),
    m(times(b, b)),
  ] as const;
  const [rr, rg, rb, gg, gb, bb] = inverse;
  for (let i = 0; i < w * h; i++) {
    const A = (rr[i] as number) - (mr[i] as number) ** 2 + calm;
    const B = (rg[i] as number) - (mr[i] as number) * (mg[i] as number);
    const C = (rb[i] as number) - (mr[i] as number) * (mb[i] as number);
    const D = (gg[i] as number) - (mg[i] as number) ** 2 + calm;
    const E = (gb[i] as number) - (mg[i] as number) * (mb[i] as number);
    const F = (bb[i] as number) - (mb[i] as number) ** 2 + calm;
    const by = 1 / (A * (D * F - E * E) - B * (B * F - C * E) + C * (B * E - C * D));
    rr[i] = (D * F - E * E) * by;
    rg[i] = (C * E - B * F) * by;
    rb[i] = (B * E - C * D) * by;
    gg[i] = (A * F - C * C) * by;
    gb[i] = (B * C - A * E) * by;
    bb[i] = (A * D - B * B) * by;
  }
  return (mask: Mask): Mask[] => {
    const found = [m(times(r, mask)), m(times(g, mask)), m(times(b, mask)), m(mask)] as const;
    const [kr, kg, kb, k1] = found;
    for (let i = 0; i < w * h; i++) {
      const [red, green, blue, own] = [mr[i] as number, mg[i] as number, mb[i] as number, k1[i] as number];
      const x = (kr[i] as number) - red * own;
      const y = (kg[i] as number) - green * own;
      const z = (kb[i] as number) - blue * own;
      kr[i] = (rr[i] as number) * x + (rg[i] as number) * y + (rb[i] as number) * z;
      kg[i] = (rg[i] as number) * x + (gg[i] as number) * y + (gb[i] as number) * z;
      kb[i] = (rb[i] as number) * x + (gb[i] as number) * y + (bb[i] as number) * z;
      k1[i] = own - (kr[i] as number) * red - (kg[i] as number) * green - (kb[i] as number) * blue;
    }
    return found.map(m);
  };
}

/**
 * A guided filter: makes coarse masks follow the photo's own edges, hair included.
 * `radius`: how far the coarse edge may be off; `calm`: more keeps it from following noise.
 */
export function edgesOf(photo: Photo, radius: number, calm = 1e-5): (mask: Mask) => Mask {
  const { width: w, height: h } = photo;
  const colours = [0, 1, 2].map((part) => colourPlane(photo, part));
  const [r, g, b] = colours as [Mask, Mask, Mask];
  // What follows from a wide circle changes slowly: a small copy knows it as well, and of a large photo half the size does.
  const half = Math.max(w, h) >= 900 && radius >= 4 ? 2 : 1;
  const by = Math.max(half, Math.floor(radius / 4));
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const small = (plane: Mask) => (by > 1 ? shrunk(plane, w, h, by) : plane);
  const large = (plane: Mask) => (by > 1 ? stretched(plane, w, h, by) : plane);
  const follow = following(colours.map(small), sw, sh, radius / by, calm);
  return (mask) => {
    const [ar, ag, ab, a1] = follow(small(mask)).map(large) as [Mask, Mask, Mask, Mask];
    for (let i = 0; i < a1.length; i++)
      a1[i] = clamp(
        (ar[i] as number) * (r[i] as number) +
          (ag[i] as number) * (g[i] as number) +
          (ab[i] as number) * (b[i] as number) +
          (a1[i] as number),
      );
    return a1;
  };
}

export const followEdges = (photo: Photo, mask: Mask, radius: number, calm?: number): Mask =>
  edgesOf(photo, radius, calm)(mask);
