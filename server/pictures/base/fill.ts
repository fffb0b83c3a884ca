import { smooth } from '../../art/kit/color.ts';
import { outlineLeft } from './fill-outline.ts';
import { half, type Level, levelOf, parts } from './patches.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { type Ground, type Pieced, pieced } from './pieced.ts';
import { grow, soften } from './planes.ts';
import { besideOf } from './seams.ts';
import { type Shift, shiftsFor } from './shifts.ts';
import { stepsIn } from './steps.ts';
import type { Box } from './things.ts';

/** The size in which pieces for a hole are looked for; the photo's own pixels are laid in. */
const longest = 420;

/** For each pixel of a level the things in whose frames it lies, as bits. */
function framesOf(things: readonly Box[], scale: number, { w, h }: Level): Int32Array {
  const frames = new Int32Array(w * h);
  for (const [index, { left, top, right, bottom }] of things.slice(0, 31).entries())
    for (let y = Math.max(0, Math.floor(top / scale)); y < Math.min(h, bottom / scale); y++)
      for (let x = Math.max(0, Math.floor(left / scale)); x < Math.min(w, right / scale); x++)
        frames[y * w + x] = (frames[y * w + x] as number) | (1 << index);
  return frames;
}

/** First on a small copy, where a hole's two sides are near each other; then the seams once more, and the largest pieces fit better. */
function inPieces(level: Level, things: readonly Box[], scale: number): Pieced {
  const small = half(level);
  const near = soften(new Float32Array(small.open), small.w, small.h, Math.max(small.w, small.h) / 12);
  const { shifts, rare } = shiftsFor(small, near);
  const first = pieced({ level: small, rare, frames: framesOf(things, scale * 2, small) }, shifts);
  const sizes = shifts.map(() => 0);
  for (const one of first.chosen) if (one >= 0) sizes[one] = (sizes[one] as number) + 1;
  const used = [...shifts.keys()]
    .filter((one) => sizes[one])
    .sort((a, b) => (sizes[b] as number) - (sizes[a] as number));
  const finer = used.map((one): Shift => {
    const [across, down] = shifts[one] as Shift;
    return [across * 2, down * 2];
  });
  for (const [across, down] of finer.slice(0, 8))
    for (let step = 0; step < 9; step++)
      if (step !== 4) finer.push([across + (step % 3) - 1, down + Math.floor(step / 3) - 1]);

  const { w, h } = level;
  const ground: Ground = { level, rare: new Float32Array(w * h), frames: framesOf(things, scale, level) };
  const begun = new Int16Array(w * h).fill(-1);
  for (let at = 0; at < w * h; at++) {
    const x = Math.min(small.w - 1, (at % w) >> 1);
    const from = Math.min(small.h - 1, Math.floor(at / w) >> 1) * small.w + x;
    ground.rare[at] = rare[from] as number;
    begun[at] = used.indexOf(first.chosen[from] as number);
  }
  return pieced(ground, finer, begun);
}

/** More than that is another thing, not another light. */
const anotherThing = 30;

/** How much lighter or darker a piece may become where the ground is out of focus. */
const mostOff = 60;

/**
 * How much lighter each pixel of a filling has to be, for each colour, to lie in the photo's own light: no step around the hole,
 * and none between two pieces. From such edges the difference runs out, as warmth would in a plate. `soft`: where the ground is out
 * of focus, and so has no edges at all.
 */
function evenedOut({ w, h, look, open, kind }: Level, places: Int32Array, soft?: Mask): Float32Array {
  const off = new Float32Array(w * h * 3);
  const inside = [...places.keys()].filter((at) => (places[at] as number) >= 0);
  const difference = (a: number, b: number, part: number) =>
    (look[a * parts + part] as number) - (look[b * parts + part] as number);
  const isAlike = (a: number, b: number) => {
    if (open[a] !== 0 || open[b] !== 0) return false;
    if ((soft?.[a] ?? 0) > 0.5) return kind[a] === kind[b];
    const all = [0, 1, 2].map((part) => difference(a, b, part));
    const [least, most] = [Math.min(...all), Math.max(...all)];
    // Another light changes all colours alike.
    return Math.max(-least, most) < anotherThing + Math.max(0, 30 - 2 * (most - least));
  };
  /** For each pixel the neighbours that it should go on from, and by how much it is lighter than they are. */
  const [next, lighter] = [new Int32Array(inside.length * 4).fill(-1), new Float32Array(inside.length * 12)];
  for (const [turn, at] of inside.entries())
    for (const [way, to] of besideOf(at, w, w * h).entries()) {
      if (to < 0) continue;
      const step = to - at;
      const [own, there] = [places[at] as number, places[to] as number];
      const isSeam = there - own !== step;
      // Both pieces are known on this side of a seam and on the other; beside the hole only the photo is.
      const pairs =
        there < 0
          ? [[to, own + step]]
          : isSeam
            ? [
                [there - step, own],
                [there, own + step],
              ]
            : [];
      const alike = (pairs as [number, number][]).filter(([a, b]) => isAlike(a, b));
      if (isSeam && !alike.length) continue;
      next[turn * 4 + way] = to;
      for (const [a, b] of alike)
        for (let part = 0; part < 3; part++) {
          const spot = turn * 12 + way * 3 + part;
          lighter[spot] = (lighter[spot] as number) + difference(a, b, part) / alike.length;
        }
    }
  for (let part = 0; part < 3; part++)
    for (let round = 0; round < 250; round++)
      for (let turn = 0; turn < inside.length; turn++) {
        const at = (inside[turn] as number) * 3 + part;
        let [sum, count] = [0, 0];
        for (let way = 0; way < 4; way++) {
          const to = next[turn * 4 + way] as number;
          if (to < 0) continue;
          sum += (off[to * 3 + part] as number) + (lighter[turn * 12 + way * 3 + part] as number);
          count++;
        }
        if (count) off[at] = (off[at] as number) + 1.9 * (sum / count - (off[at] as number));
      }
  // Without edges to hold them, large differences would run on into black.
  return soft ? off.map((value) => mostOff * Math.tanh(value / mostOff)) : off;
}

/** What the pieces make of each pixel of the large photo, or -1 beside the hole; along seams they run into each other. */
function laidIn({ data, width, height }: Photo, { w, open }: Level, places: Int32Array, off: Float32Array): Mask[] {
  const scale = width / w;
  const laid = [0, 1, 2].map(() => new Float32Array(width * height).fill(-1)) as [Mask, Mask, Mask];
  for (let y = 0, at = 0; y < height; y++)
    for (let x = 0; x < width; x++, at++) {
      const [u, v] = [(x + 0.5) / scale - 0.5, (y + 0.5) / scale - 0.5];
      const [left, top] = [Math.floor(u), Math.floor(v)];
      let [red, green, blue, sum] = [0, 0, 0, 0];
      for (let corner = 0; corner < 4; corner++) {
        const [cx, cy] = [left + (corner & 1), top + (corner >> 1)];
        const spot = cy * w + cx;
        const place = places[spot] ?? -1;
        if (place < 0 || cx < 0 || cx >= w) continue;
        const px = x + ((place % w) - cx) * scale;
        const py = y + (Math.floor(place / w) - cy) * scale;
        if (px < 0 || py < 0 || px >= width || py >= height) continue;
        if (open[Math.floor(py / scale) * w + Math.floor(px / scale)]) continue;
        const weight = 1e-6 + (corner & 1 ? u - left : 1 - u + left) * (corner >> 1 ? v - top : 1 - v + top);
        const from = (py * width + px) * 3;
        red += weight * ((data[from] as number) + (off[spot * 3] as number));
        green += weight * ((data[from + 1] as number) + (off[spot * 3 + 1] as number));
        blue += weight * ((data[from + 2] as number) + (off[spot * 3 + 2] as number));
        sum += weight;
      }
      if (!sum) continue;
      laid[0][at] = Math.max(0, red / sum);
      laid[1][at] = Math.max(0, green / sum);
      laid[2][at] = Math.max(0, blue / sum);
    }
  return laid;
}

/** Closes the hole with what was laid in, which reaches a little beyond it: there it shows by how much its edge is off. */
function closed(large: Photo, cover: Mask, laid: readonly Mask[], wide: number): Photo {
  const { width, height } = large;
  const data = large.data.slice();
  for (const [part, plane] of laid.entries()) {
    const difference = (at: number) => (large.data[at * 3 + part] as number) - (plane[at] as number);
    const known = cover.map((value, at) =>
      value < 0.004 && (plane[at] as number) >= 0 && Math.abs(difference(at)) < anotherThing ? 1 : 0,
    );
    const near = soften(known, width, height, wide);
    const off = soften(
      known.map((value, at) => value && difference(at)),
      width,
      height,
      wide,
    );
    for (const [at, value] of cover.entries()) {
      const share = smooth(0, 0.5, value);
      if (!share || (plane[at] as number) < 0) continue;
      const beside = near[at] as number;
      const own = (plane[at] as number) + ((off[at] as number) / Math.max(0.02, beside)) * smooth(0, 0.2, beside);
      data[at * 3 + part] = (large.data[at * 3 + part] as number) * (1 - share) + own * share;
    }
  }
  return { data, width, height };
}

export interface Filling {
  photo: Photo;
  /** How badly the pieces fit to each other and to what lies around. Above 1 most people see that something was there. */
  doubt: number;
  /** How much of the outline of what was there still shows. */
  outline: () => Promise<number>;
  /** Where its pieces meet each other, and what lies around. */
  seams: () => Promise<Mask>;
}

/** 1 where pieces meet. */
function seamsOf({ w, h, open }: Level, places: Int32Array): Mask {
  const seams = new Float32Array(w * h);
  for (let at = 0; at < w * h - w; at++)
    for (const step of [1, w]) {
      const next = at + step;
      if (!open[at] && !open[next]) continue;
      const [own, other] = [open[at] ? places[at] : at, open[next] ? places[next] : next];
      if ((other as number) - (own as number) !== step) seams[at] = seams[next] = 1;
    }
  return seams;
}

/**
 * Fills a hole with pieces from elsewhere in the photo. `kinds`: a number for what each pixel belongs to, below the hole for what
 * should be seen there. Nothing is filled with another kind: a gap in the street not with people, and cloth not with skin.
 * `things` are frames out of which hardly anything is copied: else a second car would stand there. `soft`: where the ground is out
 * of focus.
 */
export async function filling(
  photo: Photo,
  hole: Mask,
  kinds?: Uint8Array,
  things: readonly Box[] = [],
  soft?: Mask,
): Promise<Filling> {
  const size = Math.max(photo.width, photo.height);
  const scale = Math.ceil(size / longest);
  const [w, h] = [photo.width, photo.height].map((side) => Math.ceil(side * Math.min(1, longest / size))) as [
    number,
    number,
  ];
  // The large copy is a whole number of times as large as the small one, so that places fit exactly.
  const large = await resize(photo, w * scale, h * scale);
  const near = await resizeMask(grow(hole, photo.width, photo.height, scale), photo, w, h);
  const kind = new Uint8Array(w * h).map((_, at) => {
    const x = Math.min(photo.width - 1, ((at % w) + 0.5) * (photo.width / w));
    const y = Math.min(photo.height - 1, (Math.floor(at / w) + 0.5) * (photo.height / h));
    return kinds?.[Math.floor(y) * photo.width + Math.floor(x)] ?? 0;
  });
  const open = new Uint8Array(near.map((value) => (value > 0.02 ? 1 : 0)));
  const known = new Map<number, number>();
  for (const [at, own] of kind.entries()) if (!open[at]) known.set(own, (known.get(own) ?? 0) + 1);
  const [most = 0] = [...known.keys()].sort((a, b) => (known.get(b) as number) - (known.get(a) as number));
  // Of what was painted over altogether nothing is left to fill it with.
  for (const [at, own] of kind.entries()) if (open[at] && (known.get(own) ?? 0) < 50) kind[at] = most;
  const level = levelOf(await resize(photo, w, h), open, kind);
  const { places, strain } = inPieces(level, things, photo.width / w);
  const cover = await resizeMask(hole, photo, large.width, large.height);
  const off = evenedOut(level, places, soft && (await resizeMask(soft, photo, w, h)));
  const filled = closed(large, cover, laidIn(large, level, places, off), 2 * scale);
  const whole = await resize(filled, photo.width, photo.height);
  // What wasn't painted over stays as it was, to the byte.
  const data = photo.data.map((old, at) =>
    (hole[Math.floor(at / 3)] as number) < 0.004 ? old : (whole.data[at] as number),
  );
  const ground = Uint8Array.from(kind, (own) => Number(own === 0));
  const outline = () => outlineLeft(filled, open, ground, w);
  const seams = () => resizeMask(seamsOf(level, places), { width: w, height: h }, photo.width, photo.height);
  return { photo: { ...photo, data }, doubt: strain / 5700 + stepsIn(level, places, off) * 1.06, outline, seams };
}

export const fillHole = async (photo: Photo, hole: Mask, kinds?: Uint8Array): Promise<Photo> =>
  (await filling(photo, hole, kinds)).photo;
