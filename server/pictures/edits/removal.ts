import type { Size } from '../../art/kit/picture.ts';
import { filling } from '../base/fill.ts';
import { layOver } from '../base/people.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import { type Box, thingsIn } from '../base/things.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { everybody } from './bodies.ts';
import { mostTaken, onlyPart } from './on-people.ts';
import { plainGround } from './plain-ground.ts';
import { skyBehind } from './skyline.ts';
import { outOfFocus, softGround } from './soft-ground.ts';
import { type Taken, takenBy } from './taken.ts';

/** As large as photos are worked on; a larger one gets its hole filled from a copy of this size. */
const worked = 1280;
/** Where all the rest is a wall, an empty one isn't worth keeping. */
const mostOfWall = 0.22;
/** A hasty finger paints over much more than it means, but not over all. */
const mostPainted = 0.6;
/**
 * How much a filling may show. A wrong patch on a neck or a sleeve is seen at once.
 */
const mostDoubt: Readonly<Record<Taken['what'], number>> = { somebody: 1.05, something: 1.05, worn: 0.6 };
/** In smaller holes, such as those of spots and badges, this many times as much is hardly seen. */
const [small, timesInSmall] = [0.012, 1.6];
/** And so much more where the ground is out of focus, and the filling with it, unless the hole takes more of the photo than this. */
const [timesInSoft, largestSoft] = [2, 0.14];
/** The sky is a kind of its own, beside those of `kindsOf`. */
const inSky = 4;

/** What was painted over, in the size wanted; a photo without a stroke has nothing to work on. */
export async function paintedIn({ mask }: Pick<Brief, 'mask'>, size: Size): Promise<Mask> {
  const painted = await mask?.(size);
  if (!painted?.some((value) => value > 0.5)) throw new Refusal('Paint over something first.');
  return painted;
}

const shareOf = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0) / mask.length;

/** The frames of things and people in the pixels of a copy. */
async function framesIn(user: UserPhoto, { width }: Size): Promise<Box[]> {
  const scale = width / (await user.at()).width;
  return (await thingsIn(user)).map(({ left, top, right, bottom }) => ({
    left: left * scale,
    top: top * scale,
    right: right * scale,
    bottom: bottom * scale,
  }));
}

interface Closed {
  photo: Photo;
  /** All that was filled in: a little more than was open. */
  hole: Mask;
}

/** Lets the ground go on where a hole is: its ridges, and as sharp as it is around. `most`: how much it may show. */
async function withGround(
  photo: Photo,
  hole: Mask,
  { kinds, frames, most }: { kinds: Uint8Array; frames: readonly Box[]; most: number },
): Promise<Closed> {
  const { width: w, height: h } = photo;
  const ground = Float32Array.from(kinds, (kind) => Number(kind === 0));
  const sky = await skyBehind(photo, hole, ground);
  const near = sky && grow(hole, w, h, Math.max(w, h) / 50);
  // Single hairs stand far out, and before a sky they are seen.
  const open = near
    ? hole.map((value, at) => Math.max(value, (near[at] as number) * (sky[at] as number) * (ground[at] as number)))
    : hole;
  const own = sky ? kinds.map((kind, at) => kind || (sky[at] as number) * inSky) : kinds;
  const soft = await softGround(photo, open, ground);
  // Who is out of focus runs out far into the ground.
  const far = soft && soften(grow(open, w, h, soft.radius * 3), w, h, soft.radius);
  const taken = far
    ? open.map((value, at) =>
        Math.max(value, (far[at] as number) * (ground[at] as number) * (soft.where[at] as number)),
      )
    : open;
  const { photo: filled, doubt } = await filling(photo, taken, own, frames, soft?.where);
  if (doubt > most * (soft && shareOf(hole) < largestSoft ? timesInSoft : 1))
    throw new Refusal('The gap would show here. Paint over something with a calmer background.');
  return { photo: soft ? outOfFocus(filled, taken, ground, soft) : filled, hole: taken };
}

/** The photo with its ground going on where something was painted over. All else stays as it is. */
export async function withoutPainted(user: UserPhoto, painted: Mask, longest: number): Promise<Photo> {
  const tooMuch = new Refusal('This fills too much of the photo. Paint over something smaller.');
  if (shareOf(painted) > mostPainted) throw tooMuch;
  const { hole, kinds, what } = await takenBy(user, painted, longest);
  const share = shareOf(hole);
  if (share > mostTaken) throw tooMuch;
  const [large, copy, viewed] = [await user.at(longest), await user.at(Math.min(longest, worked)), await user.at()];
  const isLarge = copy.width < large.width;
  const open = isLarge ? await resizeMask(hole, large, copy.width, copy.height) : hole;
  const whole = async (closed: Closed) => {
    if (!isLarge) return closed.photo;
    const taken = closed.hole === open ? hole : await resizeMask(closed.hole, copy, large.width, large.height);
    return layOver(large, await resize(closed.photo, large.width, large.height), taken);
  };
  const plain = what === 'worn' ? undefined : await plainGround(copy, open);
  if (plain && share > mostOfWall) throw tooMuch;
  if (plain) return whole(plain);
  const own = new Uint8Array(open.length).map((_, at) => {
    const x = Math.floor(((at % copy.width) * viewed.width) / copy.width);
    const y = Math.floor((Math.floor(at / copy.width) * viewed.height) / copy.height);
    return kinds[y * viewed.width + x] as number;
  });
  const frames = await framesIn(user, copy);
  const most = mostDoubt[what] * (share < small ? timesInSmall : 1);
  if (what !== 'worn') return whole(await withGround(copy, open, { kinds: own, frames, most }));
  const { photo, doubt } = await filling(copy, open, own, frames);
  if (doubt > most) throw onlyPart(await everybody(user));
  return whole({ photo, hole: open });
}

/** Takes out what was painted over, up to its edges. */
export const removal: Recipe = async (brief) =>
  withoutPainted(brief.photo, await paintedIn(brief, await brief.photo.at(4096)), 4096);
