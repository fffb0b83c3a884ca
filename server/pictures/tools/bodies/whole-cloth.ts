import { clamp, smooth } from '../../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { followEdges, grow, soften } from '../../base/planes.ts';
import { neighbours, partedIn } from '../../base/seams.ts';
import { apart, type Seen, seen } from '../../base/seen.ts';

const longest = 420;

/** Colours fall into boxes, so many for each of light, red and yellow. */
const boxes = 16;
function boxOf([light, red, yellow]: Seen): number {
  const place = (value: number, low: number, high: number) =>
    clamp(Math.floor(((value - low) / (high - low)) * boxes), 0, boxes - 1);
  return (place(light, 0, 1) * boxes + place(red, -0.14, 0.22)) * boxes + place(yellow, -0.2, 0.2);
}

/** How often each colour is among some pixels. Counts spread to the boxes beside them, since photos have noise and shadows. */
function frequencies(box: Uint16Array, places: readonly number[]): Float32Array {
  let counts = new Float32Array(boxes ** 3);
  for (const at of places) counts[box[at] as number] = (counts[box[at] as number] as number) + 1 / places.length;
  for (const step of [1, boxes, boxes * boxes])
    counts = counts.map((value, at) => 0.5 * value + 0.25 * ((counts[at - step] ?? 0) + (counts[at + step] ?? 0)));
  return counts;
}

/** Of all that is worn the pixels that belong to the garments, parted from the rest where the photo has an edge. */
function partedAtEdges({ data, width: w, height: h }: Photo, own: Mask, all: Mask, tall: number): Mask {
  const inside = [...all.keys()].filter((at) => (all[at] as number) > 0.5);
  const isOwn = (at: number) => (own[at] as number) > 0.5;
  const share = new Float32Array(w * h);
  const colours = Array.from(share, (_, at) => seen(data, at * 3));
  const box = Uint16Array.from(colours, boxOf);
  const often = frequencies(box, inside.filter(isOwn));
  const elsewhere = frequencies(
    box,
    inside.filter((at) => !isOwn(at)),
  );
  const [near, around] = [soften(own, w, h, tall / 4), soften(all, w, h, tall / 4)];
  const beside = neighbours(inside, w, all.length);
  const bonds = new Int32Array(beside.length);
  const cost = Int32Array.from(inside, (at, turn) => {
    for (let way = turn * 4; way < turn * 4 + 4; way++) {
      const next = inside[beside[way] as number];
      if (next === undefined) continue;
      // An edge out of focus has small steps, but leads to another colour.
      const [from, to] = [colours[2 * at - next] ?? colours[at], colours[2 * next - at] ?? colours[next]] as [
        Seen,
        Seen,
      ];
      bonds[way] = 2 + Math.round(500 * Math.exp(-((apart(from, to, 1) / 0.06) ** 2)));
    }
    const [here, there] = [often[box[at] as number] as number, elsewhere[box[at] as number] as number];
    const odds = Math.log((here + 2e-4) / (there + 2e-4));
    // A colour that both have in plenty says nothing.
    const told = 12 * (odds - clamp(odds, -1.5, 1.5));
    // The other half of a jacket, beyond a shirt, has the same colours.
    if (!isOwn(at)) return Math.round(Math.min(0, told / 4) + (odds > 0.3 ? 1 : -1));
    // In the midst of a garment there is a print in other colours.
    const deep = smooth(0.6, 0.9, (near[at] as number) / Math.max(1e-3, around[at] as number));
    return Math.round(told * (1 - deep) + 4 + 150 * deep);
  });
  const isRest = partedIn(beside, bonds, cost);
  for (const [turn, at] of inside.entries()) if (!isRest[turn]) share[at] = 1;
  return share;
}

/**
 * Garments end where the photo shows an edge, never in the midst of plain cloth: what was found of them grows or shrinks as far as
 * that. `clothes` is all that people wear, `tall` the height of a face.
 */
export async function wholeCloth(photo: Photo, worn: Mask, clothes: Mask, tall: number): Promise<Mask> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const most = worn.map((value, at) => Math.max(value, clothes[at] as number));
  const [small, own, all] = [
    await resize(photo, w, h),
    await resizeMask(worn, photo, w, h),
    await resizeMask(most, photo, w, h),
  ];
  const share = partedAtEdges(small, own, all, tall * scale);
  // The edges that were right are finer than new ones.
  const isNew = own.map((value, at) =>
    (all[at] as number) > 0.5 && value > 0.5 !== (share[at] as number) > 0.5 ? 1 : 0,
  );
  const thick = soften(isNew, w, h, 1.5).map((value) => (value > 0.7 ? 1 : 0));
  if (!thick.includes(1)) return worn;
  const changed = await resizeMask(soften(grow(thick, w, h, 4), w, h, 1), small, photo.width, photo.height);
  const open = share.map((value, at) => ((all[at] as number) < 0.2 ? 1 : value));
  const fine = followEdges(photo, await resizeMask(open, small, photo.width, photo.height), 4, 1e-4);
  return worn.map((value, at) => {
    const anew = (most[at] as number) * smooth(0.3, 0.7, fine[at] as number);
    return value + (anew - value) * (changed[at] as number);
  });
}
