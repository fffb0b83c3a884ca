import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { fillHole } from '../base/fill.ts';
import { layOver } from '../base/people.ts';
import { type Area, crop, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { grow, lightness, soften } from '../base/planes.ts';
import { Refusal } from '../order.ts';
import type { Brief, Recipe } from '../recipe.ts';
import type { UserPhoto } from '../user-photo.ts';
import { blurredAround } from './background.ts';
import { outlineIn } from './outline.ts';
import { strokeWidth } from './painted/added.ts';

/** As large as photos are worked on; a larger one gets its hole filled from a copy of this size. */
const worked = 1280;

/** What was painted over, in the size wanted; a photo without a stroke has nothing to work on. */
export async function paintedIn({ mask }: Pick<Brief, 'mask'>, size: Size): Promise<Mask> {
  const painted = await mask?.(size);
  if (!painted?.some((value) => value > 0.5)) throw new Refusal('Nothing was painted over.');
  return painted;
}

const share = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0) / mask.length;

/**
 * In a calm sky or on still water every patch from elsewhere is a stain. There the hole keeps only the patches' grain, and
 * takes its colours from its edge.
 */
function evened(photo: Photo, filled: Photo, hole: Mask): Photo {
  const { width: w, height: h } = photo;
  const near = grow(hole, w, h, Math.max(w, h) / 40);
  const edge = blurredAround(photo, hole);
  let [sum, count] = [0, 1];
  for (let at = 0; at < hole.length; at++) {
    if ((hole[at] as number) > 0.004 || (near[at] as number) < 0.5) continue;
    sum += (lightness(photo.data, at * 3) - lightness(edge.data, at * 3)) ** 2;
    count++;
  }
  const calm = smooth(14, 7, Math.sqrt(sum / count));
  // Of most of a photo nobody knows what was behind: deep inside, pieces from elsewhere are only litter.
  const unknown = smooth(0.36, 0.46, share(hole));
  if (calm + unknown === 0) return filled;
  const depth = unknown ? soften(hole, w, h, Math.max(w, h) / 14) : undefined;
  const own = blurredAround(
    filled,
    hole.map((value) => 1 - value),
  );
  const data = filled.data.slice();
  for (let at = 0; at < hole.length; at++) {
    const deep = unknown * smooth(0.55, 0.95, depth?.[at] ?? 0);
    const share = Math.max(calm, deep) * (hole[at] as number);
    if (share === 0) continue;
    for (let part = at * 3; part < at * 3 + 3; part++)
      data[part] = (data[part] as number) + share * ((edge.data[part] as number) - (own.data[part] as number));
  }
  return { ...filled, data };
}

/** The photo with its ground going on where something was painted over. All else stays as it is. */
export async function withoutPainted(user: UserPhoto, painted: Mask, longest: number): Promise<Photo> {
  const large = await user.at(longest);
  const small = await user.at(Math.min(longest, worked));
  const isSmall = small.width === large.width;
  const hole = isSmall ? painted : await resizeMask(painted, large, small.width, small.height);
  if (share(hole) > 0.85) throw new Refusal('Too little is left to go on from.');
  // Nobody who stays is copied into the gap, unless there is hardly anything else.
  const people = await user.people(small.width === (await user.at()).width ? undefined : worked);
  const open = people?.map((value, at) => Math.max(value, hole[at] as number));
  const filled = evened(small, await fillHole(small, hole, open && share(open) < 0.8 ? people : undefined), hole);
  return isSmall ? filled : layOver(large, await resize(filled, large.width, large.height), painted);
}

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
 * A hasty stroke leaves a rim of what it was meant for. So what looks like the thing below it, and unlike what lies around,
 * is taken along, as far as a finger slips.
 */
async function withRim(user: UserPhoto, painted: Mask, longest: number): Promise<Mask> {
  const [large, small] = [await user.at(longest), await user.at(Math.min(longest, worked))];
  const { width: w, height: h } = small;
  const stroke = await resizeMask(painted, large, w, h);
  const far = Math.max(w, h);
  const reach = Math.min(far / 24, Math.max(far / 60, strokeWidth(stroke, small) * 0.4));
  const near = grow(stroke, w, h, reach);
  const area = around(stroke, small, reach * 3);
  const rows = Array.from({ length: area.height }, (_, y) => (area.top + y) * w + area.left);
  const room = new Float32Array(area.width * area.height);
  for (const [y, from] of rows.entries())
    for (let x = 0; x < area.width; x++)
      room[y * area.width + x] = Math.max(stroke[from + x] as number, 0.36 * (near[from + x] as number));
  const found = grow(await outlineIn(await crop(small, area), room), area.width, area.height, far / 130);
  const taken = new Float32Array(w * h);
  for (const [y, from] of rows.entries()) taken.set(found.subarray(y * area.width, (y + 1) * area.width), from);
  const rim = await resizeMask(
    taken.map((value, at) => value * Math.min(1, 2 * (near[at] as number))),
    small,
    large.width,
    large.height,
  );
  return painted.map((value, at) => Math.max(value, rim[at] as number));
}

/** Takes out what was painted over, up to its edges. */
export const removal: Recipe = async (brief) => {
  const painted = await paintedIn(brief, await brief.photo.at(4096));
  return withoutPainted(brief.photo, await withRim(brief.photo, painted, 4096), 4096);
};
