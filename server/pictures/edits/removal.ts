import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { filling } from '../base/fill.ts';
import { layOver } from '../base/people.ts';
import { type Area, crop, laidInto, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import { type Box, thingsIn } from '../base/things.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { type Reason, Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { isAtSide } from './at-side.ts';
import { everybody } from './bodies.ts';
import { mostOfWall, mostTaken, onlyPart } from './on-people.ts';
import { isPlain, plainGround } from './plain-ground.ts';
import { skyBehind } from './skyline.ts';
import { outOfFocus, softGround } from './soft-ground.ts';
import { type Taken, takenBy } from './taken.ts';
import { cropMask } from './thing-below.ts';

/** As large as photos are worked on; a larger one gets its hole filled from a copy of this size. */
const worked = 1280;
/** The share of such a photo that may be something else, such as the corner of a room. */
const mostBeside = 0.1;
/** A hasty finger paints over much more than it means, but not over all. */
const mostPainted = 0.6;
/**
 * How much a filling may show. A wrong patch on a neck or a sleeve is seen at once.
 */
const mostDoubt: Readonly<Record<Taken['what'], number>> = { somebody: 1.05, something: 1.05, worn: 0.6 };
/** In smaller holes, such as those of spots and badges, this many times as much is hardly seen. */
const [small, timesInSmall] = [0.012, 1.6];
/** And so much more where the ground is out of focus, and the filling with it, unless the hole takes more of the photo than this. */
const [timesInSoft, largestSoft] = [3.5, 0.2];
/** Where nothing is left of an outline, pieces may fit as badly as that: among many things nobody sees it. */
const timesUnseen = 2.3;
/**
 * Below the one nobody sees what is left of an outline, above the other somebody's ghost stands there: in the middle of a photo, at
 * its side, and where the ground is out of focus.
 */
const outlines = { inside: [0.65, 0.79], aside: [0.85, 1], soft: [1.14, 1.15] } as const;
/** From this share of a photo on, its surroundings are all of it. */
const mostNear = 0.5;
/** Reasons why something can't go that may lie at a side of the photo. */
const croppable: readonly Reason[] = [
  'The gap would show here. Paint over something with a calmer background.',
  'This fills too much of the photo. Paint over something smaller.',
  'Choose a photo where people stand apart.',
  'This belongs to somebody. Paint over the whole person instead.',
  'Only small spots can be taken off people. Paint over something beside them.',
];
/** The sky is a kind of its own, beside those of `kindsOf`. */
const inSky = 4;

/** What was painted over, in the size wanted; a photo without a stroke has nothing to work on. */
export async function paintedIn({ mask }: Pick<Brief, 'mask'>, size: Size): Promise<Mask> {
  const painted = await mask?.(size);
  if (!painted?.some((value) => value > 0.5)) throw new Refusal('Paint over something first.');
  return painted;
}

const shareOf = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0) / mask.length;

/** Whether a hole begins or ends at one of a photo's sides. */
function reachesSide(hole: Mask, { width, height }: Size): boolean {
  const near = Math.ceil(width / 60);
  let open = 0;
  for (let y = 0; y < height; y++)
    if ((hole[y * width + near] as number) > 0.5 || (hole[(y + 1) * width - 1 - near] as number) > 0.5) open++;
  return open > height / 20;
}

/** What a small hole is filled from lies near it, and is sharper there. A large one needs all of the photo. */
function around(hole: Mask, { width, height }: Size): Area {
  let [left, top, right, bottom] = [width, height, 0, 0];
  for (let at = 0; at < hole.length; at++) {
    if ((hole[at] as number) < 0.004) continue;
    const [x, y] = [at % width, Math.floor(at / width)];
    [left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x + 1), Math.max(bottom, y + 1)];
  }
  const room = Math.max(Math.max(width, height) / 5, 2 * Math.max(right - left, bottom - top));
  [left, top] = [Math.max(0, Math.floor(left - room)), Math.max(0, Math.floor(top - room))];
  [right, bottom] = [Math.min(width, Math.ceil(right + room)), Math.min(height, Math.ceil(bottom + room))];
  if ((right - left) * (bottom - top) > width * height * mostNear) return { left: 0, top: 0, width, height };
  return { left, top, width: right - left, height: bottom - top };
}

/** The frames of things and people in the pixels of a copy of some `area` of a photo. */
async function framesIn(user: UserPhoto, large: Size, area: Area, copy: Size): Promise<Box[]> {
  const scale = large.width / (await user.at()).width;
  const smaller = copy.width / area.width;
  const [across, down] = [
    (x: number) => Math.min(copy.width, Math.max(0, (x * scale - area.left) * smaller)),
    (y: number) => Math.min(copy.height, Math.max(0, (y * scale - area.top) * smaller)),
  ];
  return (await thingsIn(user))
    .map(({ left, top, right, bottom }) => ({
      left: across(left),
      top: down(top),
      right: across(right),
      bottom: down(bottom),
    }))
    .filter(({ left, top, right, bottom }) => right > left && bottom > top);
}

interface Closed {
  photo: Photo;
  /** All that was filled in: a little more than was open. */
  hole: Mask;
}

interface Around {
  kinds: Uint8Array;
  frames: readonly Box[];
  /** How much a filling may show. */
  most: number;
  /** Whether the hole reaches a side of the photo, how much of that it takes, and how long all of it is. */
  isAside: boolean;
  share: number;
  long: number;
}

/** Lets the ground go on where a hole is: its ridges, and as sharp as it is around. */
async function withGround(
  photo: Photo,
  hole: Mask,
  { kinds, frames, most, isAside, share, long }: Around,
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
  const soft = await softGround(photo, open, ground, long);
  // Who is out of focus runs out far into the ground.
  const far = soft && soften(grow(open, w, h, soft.radius * 3), w, h, soft.radius);
  const taken = far
    ? open.map((value, at) =>
        Math.max(value, (far[at] as number) * (ground[at] as number) * (soft.where[at] as number)),
      )
    : open;
  const { photo: filled, doubt, outline, seams } = await filling(photo, taken, own, frames, soft?.where);
  const shown = doubt > most ? await outline() : 0;
  const isSoft = soft !== undefined && share < largestSoft;
  const [unseen, ghost] = outlines[isSoft ? 'soft' : isAside ? 'aside' : 'inside'];
  const times = 1 + ((isSoft ? timesInSoft : timesUnseen) - 1) * smooth(ghost, unseen, shown);
  if (doubt > most * times)
    throw new Refusal('The gap would show here. Paint over something with a calmer background.');
  return { photo: soft ? outOfFocus(filled, await seams(), ground, soft) : filled, hole: taken };
}

/** The photo with its ground going on where something was painted over. All else stays as it is. */
export async function withoutPainted(user: UserPhoto, painted: Mask, longest: number): Promise<Photo> {
  const tooMuch = new Refusal('This fills too much of the photo. Paint over something smaller.');
  if (shareOf(painted) > mostPainted) throw tooMuch;
  const { hole, kinds, what } = await takenBy(user, painted, longest);
  const share = shareOf(hole);
  if (share > mostTaken) throw tooMuch;
  const [large, viewed] = [await user.at(longest), await user.at()];
  const copyOf = async (area: Area) => {
    const scale = Math.min(1, worked / Math.max(area.width, area.height));
    const piece = await crop(large, area);
    const copy = scale < 1 ? await resize(piece, area.width * scale, area.height * scale) : piece;
    const part = cropMask(hole, large.width, area);
    return { piece, copy, part, open: scale < 1 ? await resizeMask(part, area, copy.width, copy.height) : part };
  };
  type Copy = Awaited<ReturnType<typeof copyOf>>;
  const whole = async (area: Area, { piece, copy, part, open }: Copy, closed: Closed) => {
    const isSmaller = copy.width < piece.width;
    const taken =
      closed.hole === open || !isSmaller ? part : await resizeMask(closed.hole, copy, piece.width, piece.height);
    const full = isSmaller
      ? layOver(piece, await resize(closed.photo, piece.width, piece.height), taken)
      : closed.photo;
    return laidInto(large, full, area);
  };
  const all = { left: 0, top: 0, width: large.width, height: large.height };
  if (what !== 'worn') {
    const view = await copyOf(all);
    const plain = await plainGround(view.copy, view.open);
    if (share > mostOfWall && (plain || isPlain(view.copy, view.open, mostBeside))) throw tooMuch;
    if (plain) return whole(all, view, plain);
  }
  const area = around(hole, large);
  const view = await copyOf(area);
  const { copy, open } = view;
  const own = new Uint8Array(open.length).map((_, at) => {
    const x = area.left + ((at % copy.width) * area.width) / copy.width;
    const y = area.top + (Math.floor(at / copy.width) * area.height) / copy.height;
    const row = Math.min(viewed.height - 1, Math.floor((y * viewed.height) / large.height));
    return kinds[
      row * viewed.width + Math.min(viewed.width - 1, Math.floor((x * viewed.width) / large.width))
    ] as number;
  });
  const frames = await framesIn(user, large, area, copy);
  const most = mostDoubt[what] * (share < small ? timesInSmall : 1);
  const long = (Math.max(large.width, large.height) * copy.width) / area.width;
  if (what !== 'worn')
    return whole(
      area,
      view,
      await withGround(copy, open, { kinds: own, frames, most, isAside: reachesSide(hole, large), share, long }),
    );
  const { photo, doubt } = await filling(copy, open, own, frames);
  if (doubt > most) throw onlyPart(await everybody(user));
  return whole(area, view, { photo, hole: open });
}

/** Takes out what was painted over, up to its edges. */
export const removal: Recipe = async (brief) => {
  const large = await brief.photo.at(4096);
  const painted = await paintedIn(brief, large);
  try {
    return await withoutPainted(brief.photo, painted, 4096);
  } catch (error) {
    if (!(error instanceof Refusal) || !croppable.includes(error.reason)) throw error;
    if (isAtSide(painted, large, await brief.photo.faces(), await brief.photo.at()))
      throw new Refusal('This lies at the edge of the photo. Crop it away instead.');
    throw error;
  }
};
