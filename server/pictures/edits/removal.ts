import type { Size } from '../../art/kit/picture.ts';
import { filling } from '../base/fill.ts';
import { layOver } from '../base/people.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { type Box, thingsIn } from '../base/things.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { plainGround } from './plain-ground.ts';
import { type Taken, takenBy } from './taken.ts';

/** As large as photos are worked on; a larger one gets its hole filled from a copy of this size. */
const worked = 1280;
/** Of more of a photo nobody knows what was behind; where all the rest is a wall, an empty one isn't worth keeping. */
const [mostTaken, mostOfWall] = [0.36, 0.22];
/**
 * How much a filling may show. A wrong patch on a neck or a sleeve is seen at once.
 */
const mostDoubt: Readonly<Record<Taken['what'], number>> = { somebody: 1.2, something: 1.2, worn: 0.6 };
/** In smaller holes, such as those of spots and badges, this many times as much is hardly seen. */
const [small, timesInSmall] = [0.012, 1.6];

/** What was painted over, in the size wanted; a photo without a stroke has nothing to work on. */
export async function paintedIn({ mask }: Pick<Brief, 'mask'>, size: Size): Promise<Mask> {
  const painted = await mask?.(size);
  if (!painted?.some((value) => value > 0.5)) throw new Refusal('Paint over something first.');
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
  const tooMuch = new Refusal('This fills too much of the photo. Paint over something smaller.');
  if (shareOf(painted) > mostTaken) throw tooMuch;
  const { hole, kinds, what } = await takenBy(user, painted, longest);
  const share = shareOf(hole);
  if (share > mostTaken) throw tooMuch;
  const [large, copy, viewed] = [await user.at(longest), await user.at(Math.min(longest, worked)), await user.at()];
  const isLarge = copy.width < large.width;
  const open = isLarge ? await resizeMask(hole, large, copy.width, copy.height) : hole;
  const whole = async (photo: Photo, taken: Mask) =>
    isLarge ? layOver(large, await resize(photo, large.width, large.height), taken) : photo;
  const plain = what === 'worn' ? undefined : await plainGround(copy, open);
  if (plain && share > mostOfWall) throw tooMuch;
  if (plain) return whole(plain.photo, isLarge ? await resizeMask(plain.hole, copy, large.width, large.height) : hole);
  const own = new Uint8Array(open.length).map((_, at) => {
    const x = Math.floor(((at % copy.width) * viewed.width) / copy.width);
    const y = Math.floor((Math.floor(at / copy.width) * viewed.height) / copy.height);
    return kinds[y * viewed.width + x] as number;
  });
  const { photo, doubt } = await filling(copy, open, own, await framesIn(user, copy));
  if (doubt > mostDoubt[what] * (share < small ? timesInSmall : 1))
    throw new Refusal(
      what === 'worn'
        ? 'Paint over the whole person to take them out.'
        : 'The gap would show here. Paint over something with a calmer background.',
    );
  return whole(photo, hole);
}

/** Takes out what was painted over, up to its edges. */
export const removal: Recipe = async (brief) =>
  withoutPainted(brief.photo, await paintedIn(brief, await brief.photo.at(4096)), 4096);
