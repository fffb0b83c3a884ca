import { clamp, smooth } from '../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { soften } from './planes.ts';
import { apart, nearest, type Seen, seen, typical } from './seen.ts';

/** The size in which outlines are looked for. */
const longest = 240;
/** How much a pixel's own colour counts beside its neighbours. */
const sureness = 0.2;

/** Lets each pixel and its neighbours come to an agreement. */
function agreed(wanted: Mask, room: Mask, [across, down]: readonly [Mask, Mask], w: number): Mask {
  const mask = wanted.slice();
  for (let sweep = 0; sweep < 60; sweep++)
    for (let turn = 0; turn < mask.length; turn++) {
      const at = sweep % 2 ? mask.length - 1 - turn : turn;
      if (!room[at]) continue;
      const [left, right] = [across[at - 1] ?? 0, across[at] as number];
      const [above, below] = [down[at - w] ?? 0, down[at] as number];
      const sum =
        left * (mask[at - 1] ?? 0) +
        right * (mask[at + 1] ?? 0) +
        above * (mask[at - w] ?? 0) +
        below * (mask[at + w] ?? 0);
      mask[at] = (sum + sureness * (wanted[at] as number)) / (left + right + above + below + sureness);
    }
  return mask;
}

/**
 * The outline of something of which is only known roughly where it lies: its room is 0 where it can't be, 1 where it surely
 * is. Colours of its middle and of what lies around tell where a pixel belongs, and its neighbours decide with it, unless an
 * edge is between them. `beside`: where colours are that it has to be told from; all around unless told.
 */
export async function outlineIn(photo: Photo, room: Mask, beside?: Mask): Promise<Mask> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { width: w, height: h } = small;
  const near = (await resizeMask(room, photo, w, h)).map((value) => (value < 0.01 ? 0 : value));
  const counts = beside && (await resizeMask(beside, photo, w, h));
  const colours = Array.from({ length: w * h }, (_, at) => seen(small.data, at * 3));
  const bonds = [1, w].map((step) =>
    Float32Array.from(colours, (colour, at) =>
      at + step < colours.length && (step === w || at % w < w - 1)
        ? 0.02 + Math.exp(-((apart(colour, colours[at + step] as Seen) / 0.05) ** 2))
        : 0,
    ),
  ) as [Mask, Mask];
  let mask: Mask = near.map((value) => smooth(0.1, 0.7, value));
  for (let round = 0; round < 4; round++) {
    const [own, others] = [true, false].map((isIn) =>
      typical(
        colours.filter((_, at) =>
          isIn ? (mask[at] as number) > 0.6 : (mask[at] as number) < 0.3 && (counts?.[at] ?? 1) > 0.7,
        ),
        12,
      ),
    ) as [Seen[], Seen[]];
    const apartFrom = (colour: Seen, among: Seen[]) => apart(colour, among[nearest(colour, among)] ?? [9, 9, 9]);
    // In haze a small difference means as much as a large one elsewhere.
    const unlike = own.reduce((sum, colour) => sum + apartFrom(colour, others), 0) / Math.max(1, own.length);
    const clear = clamp(unlike, 0.015, 0.06);
    const wanted = Float32Array.from(colours, (colour, at) => {
      const likely = near[at] as number;
      if (!likely) return 0;
      return smooth(
        -clear,
        clear,
        apartFrom(colour, others) - apartFrom(colour, own) + 0.04 * (likely - (beside ? 0.3 : 0.5)),
      );
    });
    mask = agreed(wanted, near, bonds, w);
  }
  const calm = soften(mask, w, h, longest / 120).map((value) => smooth(0.3, 0.7, value));
  return resizeMask(calm, small, photo.width, photo.height);
}
