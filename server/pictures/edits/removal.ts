import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { fillHole } from '../base/fill.ts';
import { polygon, rings } from '../base/mesh.ts';
import { layOver } from '../base/people.ts';
import { type Area, crop, drawnMask, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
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
 * takes its colours from its edge, but not from people who stand there: `beside` is all that isn't ground.
 */
function evened(photo: Photo, filled: Photo, hole: Mask, beside: Mask): Photo {
  const { width: w, height: h } = photo;
  const near = grow(hole, w, h, Math.max(w, h) / 40);
  const edge = blurredAround(photo, beside);
  let [sum, count] = [0, 1];
  for (let at = 0; at < hole.length; at++) {
    if ((beside[at] as number) > 0.004 || (near[at] as number) < 0.5) continue;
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

/** Those whose faces were painted over, and the others. */
async function whoIsOut(user: UserPhoto, painted: Mask, longest: number): Promise<{ out: Face[]; stay: Face[] }> {
  const photo = await user.at();
  const stroke = await resizeMask(painted, await user.at(longest), photo.width, photo.height);
  const [out, stay]: [Face[], Face[]] = [[], []];
  for (const face of await user.faces()) {
    const oval = await drawnMask(`<polygon points="${polygon(face, rings.oval)}"/>`, photo);
    const covered = oval.reduce((sum, value, at) => sum + value * (stroke[at] as number), 0);
    (covered > 0.6 * oval.reduce((sum, value) => sum + value, 1) ? out : stay).push(face);
  }
  return { out, stay };
}

/** Whether a stroke lies on somebody, as over a brooch or a spot: what is around it is hardly anything but them. */
function isOnSomebody(hole: Mask, people: Mask, { width: w, height: h }: Size): boolean {
  const near = grow(hole, w, h, Math.max(w, h) / 50);
  let [all, theirs] = [1, 0];
  for (let at = 0; at < hole.length; at++) {
    if ((near[at] as number) < 0.5 || (hole[at] as number) > 0.02) continue;
    all++;
    theirs += people[at] as number;
  }
  return theirs > all * 0.6;
}

/** What is no part of somebody that could lie below a stroke: all around them, and faces that it doesn't touch. */
async function besidesCloth(people: Mask, hole: Mask, size: Size, faces: readonly Face[]): Promise<Mask> {
  const ovals = await Promise.all(
    faces.map((face) => drawnMask(`<polygon points="${polygon(face, rings.oval)}"/>`, size)),
  );
  const others = ovals.filter((oval) => !oval.some((value, at) => value > 0.5 && (hole[at] as number) > 0.5));
  return people.map((value, at) => Math.max(1 - value, ...others.map((oval) => oval[at] as number)));
}

/** The photo with its ground going on where something was painted over. All else stays as it is. */
export async function withoutPainted(user: UserPhoto, painted: Mask, longest: number): Promise<Photo> {
  const large = await user.at(longest);
  const small = await user.at(Math.min(longest, worked));
  const isSmall = small.width === large.width;
  const hole = isSmall ? painted : await resizeMask(painted, large, small.width, small.height);
  if (share(hole) > 0.7) throw new Refusal('Too little is left to go on from.');
  const size = small.width === (await user.at()).width ? undefined : worked;
  const people = await user.people(size);
  const isOn = people && isOnSomebody(hole, people, small) && !(await whoIsOut(user, painted, longest)).out.length;
  // Nobody who stays is copied into the gap, and neither a wall nor a face onto somebody, unless there is hardly anything else.
  const other = isOn ? await besidesCloth(people, hole, small, await user.faces(size)) : people;
  const open = other?.map((value, at) => Math.max(value, hole[at] as number));
  const beside = open && share(open) < (isOn ? 0.95 : 0.8) ? open : undefined;
  const filled = evened(small, await fillHole(small, hole, beside && other), hole, beside ?? hole);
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

/** Where others' heads are, if somebody was painted over: a finger that takes somebody out slips over who stands beside. */
async function headsBeside(user: UserPhoto, painted: Mask, longest: number): Promise<Mask | undefined> {
  const [photo, large, people] = [await user.at(), await user.at(longest), await user.people()];
  const { out, stay } = await whoIsOut(user, painted, longest);
  if (!people || !out.length || !stay.length) return undefined;
  const { width: w, height: h } = photo;
  const far = ({ left, right, top, bottom }: Face, at: number) => {
    const [x, y] = [(at % w) - (left + right) / 2, Math.floor(at / w) - (top + bottom) / 2];
    // Heads go on above the face, not below it.
    return Math.hypot(x, y > 0 ? y * 1.5 : y) / (bottom - top);
  };
  const heads = people.map((cover, at) => {
    const nearest = cover && Math.min(...stay.map((face) => far(face, at)));
    return nearest < 0.9 && out.every((face) => far(face, at) > nearest) ? cover * smooth(0.9, 0.78, nearest) : 0;
  });
  return resizeMask(soften(heads, w, h, 2), photo, large.width, large.height);
}

/** Takes out what was painted over, up to its edges. */
export const removal: Recipe = async (brief) => {
  const painted = await paintedIn(brief, await brief.photo.at(4096));
  const whole = await withRim(brief.photo, painted, 4096);
  const heads = await headsBeside(brief.photo, painted, 4096);
  const meant = heads ? whole.map((value, at) => value * (1 - (heads[at] as number))) : whole;
  return withoutPainted(brief.photo, meant, 4096);
};
