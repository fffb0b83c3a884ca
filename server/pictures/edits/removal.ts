import type { Size } from '../../art/kit/picture.ts';
import { filling } from '../base/fill.ts';
import { layOver } from '../base/people.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import type { Box } from '../base/things.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { thingsIn } from './bodies.ts';
import { takenBy } from './taken.ts';

/** As large as photos are worked on; a larger one gets its hole filled from a copy of this size. */
const worked = 1280;
/** Of more than a third of a photo nobody knows what was behind. */
const mostTaken = 0.34;
/** Smaller holes are filled in any case: spots and badges. */
const small = 0.012;

/** What was painted over, in the size wanted; a photo without a stroke has nothing to work on. */
export async function paintedIn({ mask }: Pick<Brief, 'mask'>, size: Size): Promise<Mask> {
  const painted = await mask?.(size);
  if (!painted?.some((value) => value > 0.5)) throw new Refusal('Nothing was painted over.');
  return painted;
}

const shareOf = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0) / mask.length;

/** The frames of things in the pixels of a copy. People have outlines instead. */
async function framesIn(user: UserPhoto, { width }: Size): Promise<Box[]> {
  const scale = width / (await user.at()).width;
  const things = (await thingsIn(user)).filter(({ kind }) => kind > 0);
  return things.map(({ left, top, right, bottom }) => ({
    left: left * scale,
    top: top * scale,
    right: right * scale,
    bottom: bottom * scale,
  }));
}

/** The photo with its ground going on where something was painted over. All else stays as it is. */
export async function withoutPainted(user: UserPhoto, painted: Mask, longest: number): Promise<Photo> {
  const tooMuch = new Refusal('Too little is left to go on from.');
  if (shareOf(painted) > mostTaken) throw tooMuch;
  const { hole, kinds } = await takenBy(user, painted, longest);
  const share = shareOf(hole);
  if (share > mostTaken) throw tooMuch;
  const [large, copy, viewed] = [await user.at(longest), await user.at(Math.min(longest, worked)), await user.at()];
  const isLarge = copy.width < large.width;
  const open = isLarge ? await resizeMask(hole, large, copy.width, copy.height) : hole;
  const own = new Uint8Array(open.length).map((_, at) => {
    const x = Math.floor(((at % copy.width) * viewed.width) / copy.width);
    const y = Math.floor((Math.floor(at / copy.width) * viewed.height) / copy.height);
    return kinds[y * viewed.width + x] as number;
  });
  const { photo, doubt } = await filling(copy, open, own, await framesIn(user, copy));
  if (doubt > 1 && share > small) throw new Refusal('Nothing in the photo fits into the gap. Try something smaller.');
  return isLarge ? layOver(large, await resize(photo, large.width, large.height), hole) : photo;
}

/** Takes out what was painted over, up to its edges. */
export const removal: Recipe = async (brief) =>
  withoutPainted(brief.photo, await paintedIn(brief, await brief.photo.at(4096)), 4096);
