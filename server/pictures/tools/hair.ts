import { clamp, smooth } from '../../art/kit/color.ts';
import { ownColours } from '../base/clean-cut.ts';
import { isColourless } from '../base/colourless.ts';
import { type Face, placedFace } from '../base/faces.ts';
import { type Area, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import { seen } from '../base/seen.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { colourAt, shareAt } from './bend.ts';
import { withTails } from './bodies/loose-hair.ts';
import { headsIn } from './bodies/whose-hair.ts';
import { partsIn } from './bodies/worn.ts';
import { changed, isAlike } from './changed.ts';
import { ofHex } from './colours.ts';
import { type Dye, dyed, matteOf, tooDark, tooFar, tooShort } from './dyed-hair.ts';
import { enlarged } from './enlarged.ts';
import { clearFaces, mostTurned, skinOf, tallOf, turned } from './faces/face.ts';

interface Growth {
  /** How much farther it stands out, and how much lower it hangs, as shares of now. */
  fuller: number;
  longer: number;
}

/** By the ids of `hairOptions`. */
const looks: Record<number, Dye | Growth> = {
  31001: { colour: '#a55329' },
  31002: { colour: '#d8b27a' },
  31003: { colour: '#161a26' },
  31004: { colour: '#a8a7a8' },
  31005: { colour: '#d99c97' },
  31006: { colour: '#5a3b29', ends: '#d2a772' },
  31007: { fuller: 0.46, longer: 0 },
  31008: { fuller: 0.08, longer: 0.45 },
};

/** Pixels of a face in a photo that is dyed, and the photo's longest side. */
const [tallest, largest] = [400, 1536];

/** The height down to which hair hangs beside the face, leaving out single strands. */
function hangsTo(hair: Mask, { left, right, top }: Face, tall: number, width: number): number {
  const [from, to] = [left - tall * 0.5, right + tall * 0.5];
  const isBeside = (x: number) => (x > from && x < left + tall * 0.1) || (x < to && x > right - tall * 0.1);
  const rows: number[] = [];
  for (let at = 0; at < hair.length; at += 2)
    if ((hair[at] as number) > 0.5 && isBeside(at % width)) rows.push(Math.floor(at / width));
  return Math.max(top + tall * 0.3, rows[Math.floor(rows.length * 0.96)] ?? 0);
}

/** Whether hair hangs down on each side of a face, from 0 to 1. On a head turned aside, it may only do so on one. */
function hangsBeside(
  hair: Mask,
  { left, right, top }: Face,
  tall: number,
  width: number,
): [left: number, right: number] {
  const counts: [number, number] = [0, 0];
  const middle = (left + right) / 2;
  for (let y = Math.max(0, Math.floor(top + tall * 0.15)); y < top + tall * 0.5; y++)
    for (let x = Math.max(0, Math.floor(left - tall * 0.4)); x < Math.min(width, right + tall * 0.4); x++)
      counts[x < middle ? 0 : 1] += hair[y * width + x] ?? 0;
  return counts.map((count) => smooth(0.015, 0.06, count / tall ** 2)) as [number, number];
}

/** One of so many pixels each way is enough for what only changes slowly. */
function fewerOf(mask: Mask, width: number, step: number): Mask {
  const [w, h] = [Math.ceil(width / step), Math.ceil(mask.length / width / step)];
  return new Float32Array(w * h).map((_, at) => mask[Math.floor(at / w) * step * width + (at % w) * step] as number);
}

/**
 * How freely hair can grow, from 0 to 1: not before hats, hands and neighbours, not out of the part that was cut out, and not where
 * it is thin, or a single lock would float beside the neck.
 */
function roomFor(
  masks: readonly [hair: Mask, found: Mask, people: Mask, strange: Mask],
  face: Face,
  width: number,
  step: number,
  isCutAbove: boolean,
): Mask {
  const [hair, found, people, neighbours] = masks.map((mask) => fewerOf(mask, width, step)) as [Mask, Mask, Mask, Mask];
  const { left, right, top, bottom } = placedFace(face, 1 / step, 0, 0);
  const [tall, w] = [bottom - top, Math.ceil(width / step)];
  const h = hair.length / w;
  const [cx, cy, across] = [(left + right) / 2, top + tall * 0.35, (right - left) / 2];
  const others = soften(
    people.map((value, at) => clamp(value - (found[at] as number))),
    w,
    h,
    tall / 16,
  ).map((value, at) => {
    const [x, y] = [(at % w) - cx, Math.floor(at / w) - cy];
    // Face, neck and shoulders are one's own. Ears and what hangs from them would be pulled along.
    const isOther = y + cy < bottom && Math.hypot(x / across, y / (tall * (y < 0 ? 0.45 : 0.7))) > (y < 0 ? 1.2 : 1.05);
    return isOther ? smooth(0.5, 0.8, value) * (y < 0 ? 1 : 2.5) : 0;
  });
  // Where a neighbour's hair begins, hair that stands out would end in a corner.
  for (const [at, value] of soften(neighbours, w, h, tall / 16).entries())
    others[at] = Math.max(others[at] as number, 2 * smooth(0.1, 0.5, value));
  const [strange, solid, all] = [others, hair, found].map((mask, at) => soften(mask, w, h, tall / (at ? 5 : 4))) as [
    Mask,
    Mask,
    Mask,
  ];
  const free = strange.map((value, at) => {
    const x = at % w;
    const above = smooth(0.1, 0.45, (cy - Math.floor(at / w)) / tall);
    const thick = Math.max(above, smooth(0.75, 0.97, (solid[at] as number) / Math.max(0.01, all[at] as number)));
    const inside = isCutAbove ? smooth(0, tall * 0.3, Math.floor(at / w)) : 1;
    return smooth(0.2, 0.01, value) * thick * inside * smooth(0, tall * 0.5, Math.min(x, w - 1 - x));
  });
  // Any quicker change would bend locks.
  return soften(free, w, h, tall / 4);
}

/** Hair with the single ones at its edge, as a copy of the photo shows them that is large enough for it. */
async function fineHair(photo: Photo, face: Face, found: Mask, people: Mask, strange: Mask): Promise<Mask> {
  const by = Math.min(1, 200 / tallOf(face));
  const [w, h] = [Math.round(photo.width * by), Math.round(photo.height * by)];
  const [small, ...masks] = await Promise.all([
    resize(photo, w, h),
    ...[found, people, strange].map((mask) => resizeMask(mask, photo, w, h)),
  ]);
  const { cover } = await matteOf(small, placedFace(face, by, 0, 0), ...(masks as [Mask, Mask, Mask]));
  return resizeMask(cover, small, photo.width, photo.height);
}

/** Hair that is drawn larger would look out of focus. */
function sharper({ data, width, height }: Photo, by: number): Photo {
  const sharp = data.slice();
  for (let part = 0; part < 3; part++) {
    const plane = new Float32Array(width * height).map((_, at) => data[at * 3 + part] as number);
    for (const [at, calm] of soften(plane, width, height, by).entries())
      sharp[at * 3 + part] = (plane[at] as number) + 0.6 * ((plane[at] as number) - calm);
  }
  return { data: sharp, width, height };
}

/** Lays hair over the photo once more, larger. The hairline stays where it is, and so does what hangs over the face. */
async function grown(
  photo: Photo,
  face: Face,
  found: Mask,
  people: Mask,
  strange: Mask,
  { fuller, longer }: Growth,
  isCutAbove: boolean,
): Promise<Photo> {
  if (turned(face) > mostTurned) throw new Refusal('Choose a photo that shows the face from the front.');
  const { width: w, height: h } = photo;
  const [tall, across] = [tallOf(face), (face.right - face.left) / 2];
  // Thin lines beside ears, neck and glasses would grow into threads. Single hairs belong to what they stand out of.
  const thick = soften(found, w, h, tall / 9).map((value, at) => {
    const above = longer ? 0 : smooth(face.top + tall * 0.2, face.top - tall * 0.05, at / w);
    return smooth(0.6 - 0.4 * above, 0.85 - 0.4 * above, value);
  });
  const near = soften(thick, w, h, tall / 12);
  const fine = longer ? found : await fineHair(photo, face, found, people, strange);
  const hair = fine.map((value, at) => value * smooth(0.02, 0.2, near[at] as number));
  // A piece of a neighbour's hair would grow out of their head.
  const locks = pieces(
    Uint8Array.from(hair, (value) => Number(value > 0.3)),
    w,
  );
  const most = Math.max(0, ...locks.map((lock) => lock.length));
  for (const lock of locks) if (lock.length < most * 0.2) for (const at of lock) hair[at] = 0;
  const size = hair.reduce((all, value) => all + value, 0) / tall ** 2;
  // Who wishes for longer hair isn't told to have it.
  const reason = longer ? 'Choose a photo that shows more hair.' : tooShort;
  // Of cropped hair, only the crown would rise.
  if (size < (longer ? 0.12 : 0.25)) throw new Refusal(reason);
  const [cx, cy] = [(face.left + face.right) / 2, face.top + tall * 0.35];
  const hairline = face.top - tall * 0.05;
  const end = hangsTo(hair, face, tall, w);
  // Of cropped hair only single strands would hang down, of all that ends above the mouth a helmet.
  if (longer && (size < 0.6 || end < face.top + tall * 0.65)) throw new Refusal(reason);
  const times = Math.min(2.3, 1 + (longer * tall) / (end - hairline));
  // Beside a face with short hair are ears: there it only stands out at the top.
  const isShort = end < face.top + tall * 0.75;

  const [onLeft, onRight] = hangsBeside(hair, face, tall, w);
  const own = sharper(ownColours(photo, hair), tall / 90);
  const step = Math.max(1, Math.floor(tall / 100));
  const room = longer ? undefined : roomFor([hair, found, people, strange], face, w, step, isCutAbove);
  const [roomWide, roomHigh] = [Math.ceil(w / step), Math.ceil(h / step)];
  const data = photo.data.slice();
  const colour = [0, 0, 0];
  let [fresh, taken] = [1, 0];
  for (let at = 0; at < w * h; at++) {
    const [x, y] = [(at % w) - cx, Math.floor(at / w) - cy];
    const far = Math.hypot(x / across, y / (tall * (y < 0 ? 0.45 : 0.7)));
    if (far > 4) continue;
    const free = room
      ? shareAt(room, roomWide, (at % w) / step, Math.min(roomHigh - 1.001, Math.floor(at / w) / step))
      : 1;
    // Beside the face all of it is stretched alike: more in one place than in the next, locks were smears.
    const stretch = 1 + 1.7 * fuller * free * (isShort ? smooth(0.25, -0.75, y / tall) : 1);
    const wide = far > 0.95 ? far / (0.95 + (far - 0.95) / stretch) : 1;
    // Above a bare temple, hair that stands out ends in a torn corner.
    const beneath = longer ? 1 : onLeft + (onRight - onLeft) * smooth(-0.5, 0.5, x / across);
    const below = y + cy - hairline;
    // A crown that rises as far as the sides stand out is a dome.
    const [u, v] = [
      cx + x / (1 + (wide - 1) * beneath),
      hairline + below / (below > 0 ? times : 1 + (wide - 1) * 0.45),
    ];
    // Longer hair hangs beside the face. Pulled down less and less towards it, locks would get kinks.
    const beside = times > 1 && below > 0 ? smooth(0.6, 0.95, Math.abs(x) / across) : 1;
    // Beside single hairs lies a veil of the wall: larger, it would be a halo.
    const cover = Math.max(0, (shareAt(hair, w, u, v) - 0.12) / 0.88) * beside;
    if (cover < 0.01 || (wide === 1 && times === 1)) continue;
    if (longer && cover > 0.5 && (found[at] as number) < 0.3 && y + cy < face.bottom) {
      fresh++;
      if (far > 1.2 && (people[at] as number) > 0.5) taken++;
    }
    colourAt(own, u, v, colour);
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + (colour[part] as number) * cover;
  }
  // Over a hat, a hand or a neighbour, hair would be in pieces.
  if (taken > fresh * 0.25) throw new Refusal('Choose a photo that shows more hair.');
  return { ...photo, data };
}

/** A face with the hair around it. */
const headOf = ({ left, right, top, bottom }: Face, hair: Mask, width: number): Mask =>
  hair.map((value, at) => {
    const x = ((at % width) * 2 - left - right) / (right - left);
    const y = (Math.floor(at / width) * 2 - top - bottom) / (bottom - top);
    const far = Math.hypot(x, y);
    return Math.max(value * smooth(1.6, 1.3, far), smooth(1, 0.9, far));
  });

/**
 * Puts what has changed of a part back into its photo: where people are close together, their parts overlap. Of two who have changed
 * a place, the one is seen who changed it more. A head in `front` is laid whole, over the hair that has grown behind it.
 */
export function lay(part: Photo, before: Photo, photo: Photo, { left, top, width }: Area, front?: Mask): void {
  for (let pixel = 0; pixel < part.data.length / 3; pixel++) {
    const row = Math.floor(pixel / width);
    const [from, to] = [pixel * 3, ((top + row) * photo.width + left + pixel - row * width) * 3];
    let [now, earlier] = [0, 0];
    for (let at = 0; at < 3; at++) {
      const own = before.data[from + at] as number;
      now += Math.abs((part.data[from + at] as number) - own);
      earlier += Math.abs((photo.data[to + at] as number) - own);
    }
    const share = now > earlier ? 1 : (front?.[pixel] ?? 0);
    if (!share || !(now || earlier)) continue;
    for (let at = 0; at < 3; at++)
      photo.data[to + at] = (photo.data[to + at] as number) * (1 - share) + (part.data[from + at] as number) * share;
  }
}

/** In black and white only how light hair is can be seen to change. */
function isOnlyColour({ colour, ends = colour }: Dye): boolean {
  const [, red, yellow] = ofHex(ends);
  return Math.hypot(red, yellow) > 0.09;
}

/** The longest side of a photo that is dyed: hair that is larger than it looks on a phone only takes time. */
async function sizeFor(user: UserPhoto): Promise<number> {
  const [first] = await clearFaces(user, 1024);
  return Math.round(clamp((1024 * tallest) / tallOf(first), 1024, largest));
}

/** Whether somebody has a hat where hair would begin: it is theirs, but neither hair nor skin. */
async function isCovered(user: UserPhoto, { left, right, top, bottom }: Face, longest: number): Promise<boolean> {
  const [{ width }, people, parts] = [await user.at(longest), await user.people(longest), await partsIn(user, longest)];
  if (!people) return false;
  const [middle, tall] = [(left + right) / 2, bottom - top];
  let [hat, all] = [0, 1];
  for (let y = Math.max(0, Math.floor(top - tall * 0.3)); y < top - tall * 0.1; y++)
    for (let x = Math.floor(middle - tall * 0.2); x < middle + tall * 0.2; x++, all++) {
      const at = y * width + x;
      hat += (people[at] as number) - (parts.hair[at] as number) - (parts.skin[at] as number);
    }
  return hat > all * 0.4;
}

/** Changes everybody's hair, unless nobody has any that could be changed. */
export async function withHair(photo: UserPhoto, look: Dye | Growth): Promise<Photo> {
  const isDye = 'colour' in look;
  if (isDye && isOnlyColour(look) && isColourless(await photo.at())) throw new Refusal('Choose a photo in color.');
  const longest = isDye ? await sizeFor(photo) : 2048;
  const whole = await photo.at(longest);
  const result = { ...whole, data: whole.data.slice() };
  let refusal: Refusal | undefined;
  const heads = await headsIn(photo, longest, isDye || !look.longer ? 0.5 : 3);
  // The largest heads are in front.
  for (const { photo: near, face, hair: found, strange, people, area } of heads.toReversed()) {
    try {
      if (isDye) {
        const all = withTails(near, found, people, tallOf(face));
        const outline = people.map((value, at) => Math.max(value, all[at] as number));
        lay(await dyed(near, face, all, look, outline, strange), near, result, area);
      } else {
        const fuller = await grown(near, face, found, people, strange, look, area.top > 0);
        lay(fuller, near, result, area, headOf(face, found, near.width));
      }
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      // One of several friends alone would look like a mistake.
      const isPlain = error.message === tooDark || error.message === tooFar;
      if (isPlain && tallOf(face) > tallOf((heads[0] as (typeof heads)[0]).face) * 0.6) throw error;
      refusal = error;
    }
  }
  const [first] = await clearFaces(photo, longest);
  if (refusal && isAlike(whole, result)) {
    const isHat = refusal.message === tooShort && (await isCovered(photo, first, longest));
    throw isHat ? new Refusal('Choose a photo without a hat.') : refusal;
  }
  const large = await photo.at(2048);
  // Nobody sees the hair of somebody far away, nor dark hair grow in the dark.
  const isDark = seen(skinOf(whole, first), 0)[0] < 0.64;
  return changed(
    large,
    await enlarged(large, whole, result),
    isDark ? tooDark : 'Choose a photo that shows more hair.',
    0.003,
  );
}

export const hair: Recipe = async ({ photo, template }) => {
  const look = looks[template];
  if (!look) throw new Error(`There is no hair ${template}.`);
  return withHair(photo, look);
};
