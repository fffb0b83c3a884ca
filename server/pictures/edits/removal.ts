import type { Size } from '../../art/kit/picture.ts';
import { fillHole } from '../base/fill.ts';
import { layOver } from '../base/people.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { Refusal } from '../order.ts';
import type { Brief, Recipe } from '../recipe.ts';
import type { UserPhoto } from '../user-photo.ts';

/** As large as photos are worked on; a larger one gets its hole filled from a copy of this size. */
const worked = 1280;

/** What was painted over, in the size wanted; a photo without a stroke has nothing to work on. */
export async function paintedIn({ mask }: Pick<Brief, 'mask'>, size: Size): Promise<Mask> {
  const painted = await mask?.(size);
  if (!painted?.some((value) => value > 0.5)) throw new Refusal('Nothing was painted over.');
  return painted;
}

const share = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0) / mask.length;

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
  const filled = await fillHole(small, hole, open && share(open) < 0.8 ? people : undefined);
  return isSmall ? filled : layOver(large, await resize(filled, large.width, large.height), painted);
}

/** Takes out what was painted over. */
export const removal: Recipe = async (brief) => {
  const photo = await brief.photo.at(4096);
  return withoutPainted(brief.photo, await paintedIn(brief, photo), 4096);
};
