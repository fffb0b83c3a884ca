import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { fillHole } from '../base/fill.ts';
import { kindsOf } from '../base/kinds.ts';
import { layOver } from '../base/people.ts';
import { type Area, crop, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import type { UserPhoto } from '../user-photo.ts';
import { everybody, toldApart } from './bodies.ts';
import { outlineIn } from './outline.ts';
import { strokeWidth } from './painted/added.ts';

/** As large as photos are worked on; a larger one gets its hole filled from a copy of this size. */
const worked = 1280;
/** Of more than a third of a photo nobody knows what was behind. */
const mostTaken = 0.34;

/** What was painted over, in the size wanted; a photo without a stroke has nothing to work on. */
export async function paintedIn({ mask }: Pick<Brief, 'mask'>, size: Size): Promise<Mask> {
  const painted = await mask?.(size);
  if (!painted?.some((value) => value > 0.5)) throw new Refusal('Nothing was painted over.');
  return painted;
}

const share = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0) / mask.length;

/** The piece of a photo around a stroke, with so much room. */
function around(stroke: Mask, { width, height }: Size, room: number): Area {
  let [left, top, right, bottom] = [width, height, 0, 0];
  for (const [at, cover] of stroke.entries()) {
    if (cover < 0.5) continue;
    const [x, y] = [at % width, Math.floor(at / width)];
    [left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x), Math.max(bottom, y)];
  }
  [left, top] = [Math.max(0, Math.floor(left - room)), Math.max(0, Math.floor(top - room))];
  [right, bottom] = [Math.min(width, Math.ceil(right + room)), Math.min(height, Math.ceil(bottom + room))];
  return { left, top, width: right - left, height: bottom - top };
}

/**
 * A stroke leaves a few pixels of what it was meant for. What looks like the thing below it, and unlike what lies around, is
 * taken along, but nothing farther away than that.
 */
async function rimOf(photo: Photo, stroke: Mask): Promise<Mask> {
  const { width: w, height: h } = photo;
  const far = Math.max(w, h);
  const near = grow(stroke, w, h, Math.min(far / 200, Math.max(1.5, strokeWidth(stroke, photo) / 5)));
  const area = around(stroke, photo, far / 24);
  const rows = Array.from({ length: area.height }, (_, y) => (area.top + y) * w + area.left);
  const room = new Float32Array(area.width * area.height);
  for (const [y, from] of rows.entries())
    for (let x = 0; x < area.width; x++)
      room[y * area.width + x] = Math.max(stroke[from + x] as number, 0.36 * (near[from + x] as number));
  const found = grow(await outlineIn(await crop(photo, area), room), area.width, area.height, far / 400);
  const rim = new Float32Array(w * h);
  for (const [y, from] of rows.entries()) rim.set(found.subarray(y * area.width, (y + 1) * area.width), from);
  return rim.map((value, at) => value * (near[at] as number));
}

/**
 * What a stroke was meant for, and what each pixel of the photo belongs to once that is gone. Somebody who is taken out goes
 * wholly, and who stands beside stays whole.
 */
async function meantBy(user: UserPhoto, painted: Mask, longest: number): Promise<{ hole: Mask; kinds: Uint8Array }> {
  const [photo, large] = [await user.at(), await user.at(longest)];
  const { width: w, height: h } = photo;
  const stroke = await resizeMask(painted, large, w, h);
  const { who, isAnyoneOut } = await toldApart(user, stroke);
  const rim = await rimOf(photo, stroke);
  if (isAnyoneOut) {
    const far = Math.max(w, h);
    const [near, deep] = [grow(stroke, w, h, far / 70), soften(stroke, w, h, far / 50)];
    const outlineOf = (wanted: number, wider: number) =>
      grow(
        new Float32Array(who).map((one) => (one === wanted ? 1 : 0)),
        w,
        h,
        wider,
      );
    // Loose hair stands around an outline, and where two touch, nobody knows to the pixel whose arm it is.
    const [gone, others] = [outlineOf(1, far / 130), outlineOf(2, far / 80)];
    for (let at = 0; at < rim.length; at++) {
      const belongs = (gone[at] as number) * (near[at] as number) * (1 - (others[at] as number));
      rim[at] = Math.max(rim[at] as number, belongs);
      // A finger slips over who stands beside, but not far.
      if (who[at] === 2) rim[at] = -smooth(0.95, 0.85, deep[at] as number);
    }
  }
  const [more, less] = await Promise.all(
    [rim, rim.map((value) => -value)].map((mask) => resizeMask(mask, photo, large.width, large.height)),
  );
  const hole = painted.map((value, at) => Math.max(value, more?.[at] as number) * (1 - (less?.[at] as number)));
  const open = grow(await resizeMask(hole, large, w, h), w, h, 3);
  const [all, people] = [await everybody(user), await user.people()];
  // Whoever is taken out leaves the ground; all else that was painted over keeps being what it is.
  if (isAnyoneOut)
    return {
      hole,
      kinds: new Uint8Array(all.map((value, at) => (value > 0.5 && (open[at] as number) < 0.02 ? 1 : 0))),
    };
  const parts = people && (await partsOf(photo, people, await user.faces()));
  return { hole, kinds: kindsOf(all, parts, open, w) };
}

/** The photo with its ground going on where something was painted over. All else stays as it is. */
export async function withoutPainted(user: UserPhoto, painted: Mask, longest: number): Promise<Photo> {
  if (share(painted) > mostTaken) throw new Refusal('Too little is left to go on from.');
  const { hole, kinds } = await meantBy(user, painted, longest);
  const [large, small, viewed] = [await user.at(longest), await user.at(Math.min(longest, worked)), await user.at()];
  const isSmall = small.width === large.width;
  const open = isSmall ? hole : await resizeMask(hole, large, small.width, small.height);
  const own = new Uint8Array(open.length).map((_, at) => {
    const x = Math.floor(((at % small.width) * viewed.width) / small.width);
    return kinds[
      Math.floor((Math.floor(at / small.width) * viewed.height) / small.height) * viewed.width + x
    ] as number;
  });
  const filled = await fillHole(small, open, own);
  return isSmall ? filled : layOver(large, await resize(filled, large.width, large.height), hole);
}

/** Takes out what was painted over, up to its edges. */
export const removal: Recipe = async (brief) =>
  withoutPainted(brief.photo, await paintedIn(brief, await brief.photo.at(4096)), 4096);
