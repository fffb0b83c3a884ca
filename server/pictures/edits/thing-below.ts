import { smooth } from '../../art/kit/color.ts';
import { foregroundOf } from '../base/foreground.ts';
import { type Area, crop, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { grow, pieces, soften } from '../base/planes.ts';
import { besideOf, neighbours, partedIn } from '../base/seams.ts';
import type { Box } from '../base/things.ts';
import type { UserPhoto } from '../user-photo.ts';

/** The size in which things that touch are parted. */
const parted = 420;
/** The share of a stroke that a thing has to fill: else it was meant for something that isn't seen so. */
const leastFilled = 0.36;

/** And the share of a thing that has to be painted over. */
const leastCovered = 0.2;

/** The share of a photo from which on a view counts as all of it. */
const nearlyAll = 0.7;

/** What it costs to part two pixels of one colour, the share of it that the edge of a thing may cost, and what is out of the question. */
const [alike, mostTorn, surely] = [200, 0.3, 1_000_000];

const total = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);

/** A square around a stroke, with room for what it has left of a thing. */
function viewOf(stroke: Mask, { width, height }: Photo, room: number): Area {
  let [left, top, right, bottom] = [width, height, 0, 0];
  for (const [at, cover] of stroke.entries()) {
    if (cover < 0.5) continue;
    const [x, y] = [at % width, Math.floor(at / width)];
    left = Math.min(left, x);
    top = Math.min(top, y);
    right = Math.max(right, x + 1);
    bottom = Math.max(bottom, y + 1);
  }
  const side = Math.max(right - left, bottom - top, 16) * room;
  const [wide, high] = [Math.min(width, Math.round(side)), Math.min(height, Math.round(side))];
  const start = (middle: number, long: number, all: number) =>
    Math.round(Math.min(all - long, Math.max(0, middle - long / 2)));
  return {
    left: start((left + right) / 2, wide, width),
    top: start((top + bottom) / 2, high, height),
    width: wide,
    height: high,
  };
}

/**
 * Of several things that hang together the one that was painted over. It ends where the colours change; faces that the stroke has
 * left, and what lies far from it, belong to the others. Nothing where no such edge is: a handle is a part of its cup.
 */
async function partOf(photo: Photo, seen: Mask, stroke: Mask, staying: Mask): Promise<Mask | undefined> {
  const scale = Math.min(1, parted / Math.max(photo.width, photo.height));
  const { data, width: w, height: h } = await resize(photo, photo.width * scale, photo.height * scale);
  const [own, painted, held] = (await Promise.all(
    [seen, stroke, staying].map((mask) => resizeMask(mask, photo, w, h)),
  )) as [Mask, Mask, Mask];
  const near = soften(painted, w, h, Math.max(w, h) / 14);
  const inside = [...own.keys()].filter((at) => (own[at] as number) > 0.3);
  const beside = neighbours(inside, w, w * h);
  const [bonds, cost] = [new Int32Array(inside.length * 4), new Int32Array(inside.length)];
  for (const [turn, at] of inside.entries()) {
    const depth = near[at] as number;
    if ((held[at] as number) > 0.5 || depth < 0.02) cost[turn] = surely;
    else if (depth > 0.97) cost[turn] = -surely;
    else cost[turn] = (painted[at] as number) > 0.5 ? -25 : Math.round(40 * Math.max(0, 1 - depth / 0.15));
    for (const [way, next] of besideOf(at, w, w * h).entries()) {
      if ((beside[turn * 4 + way] as number) < 0) continue;
      let off = 0;
      for (let part = 0; part < 3; part++)
        off += ((data[at * 3 + part] as number) - (data[next * 3 + part] as number)) ** 2;
      bonds[turn * 4 + way] = Math.round(2 + alike * Math.exp(-off / 500));
    }
  }
  const isPart = partedIn(beside, bonds.slice(), cost);
  let [torn, length] = [0, 1];
  for (const [spot, next] of beside.entries())
    if (next >= 0 && isPart[spot >> 2] && !isPart[next]) {
      torn += bonds[spot] as number;
      length++;
    }
  if (torn > length * alike * mostTorn) return undefined;
  const [mask, rest] = [new Float32Array(w * h), new Uint8Array(w * h)];
  for (const [turn, at] of inside.entries()) {
    mask[at] = isPart[turn] as number;
    rest[at] = 1 - mask[at];
  }
  // The back of a chair goes with who sits in it.
  const most = total(mask) / 5;
  for (const piece of pieces(rest, w))
    if (piece.length < most && piece.every((at) => (held[at] as number) < 0.1)) for (const at of piece) mask[at] = 1;
  const part = await resizeMask(mask, { width: w, height: h }, photo.width, photo.height);
  return part.map((value, at) => value * (seen[at] as number));
}

export interface Below {
  /** What was painted over. */
  own: Mask;
  /** What the stroke has only touched. */
  others: Mask;
  /** Whether the stroke is filled by what is seen below it: else there is something more. */
  isAll: boolean;
}

/** The middles of those whom a stroke hardly touches. */
export function leftOut(people: readonly Box[], stroke: Mask, { width }: Photo): Box[] {
  const coveredIn = ({ left, top, right, bottom }: Box) => {
    let [covered, all] = [0, 1];
    for (let y = Math.floor(top); y < Math.floor(bottom); y++)
      for (let x = Math.floor(left); x < Math.floor(right); x++, all++) covered += stroke[y * width + x] as number;
    return covered / all;
  };
  const middleOf = ({ left, top, right, bottom }: Box) => ({
    left: left * 0.6 + right * 0.4,
    right: left * 0.4 + right * 0.6,
    top: top * 0.6 + bottom * 0.4,
    bottom: top * 0.4 + bottom * 0.6,
  });
  return people
    .filter((one) => coveredIn(one) < 0.25)
    .map(middleOf)
    .filter((middle) => coveredIn(middle) < 0.15);
}

/** Marks what may go on outside of a view. */
const beyond = 2;

/** Those who surely stay, and all that goes on beyond the view: nobody knows how far. */
function stayingIn(view: Area, photo: Photo, stroke: Mask, others: readonly Box[]): Mask {
  const { left, top, width: w, height: h } = view;
  const staying = new Float32Array(w * h);
  for (let y = 0; y < h; y++) {
    if (left) staying[y * w] = beyond;
    if (left + w < photo.width) staying[y * w + w - 1] = beyond;
    if ((y === 0 && top) || (y === h - 1 && top + h < photo.height)) staying.fill(beyond, y * w, y * w + w);
  }
  for (const box of others) {
    const middle = Math.round((box.top + box.bottom) / 2) * photo.width + Math.round((box.left + box.right) / 2);
    if ((stroke[middle] ?? 0) > 0.5) continue;
    const [from, to] = [Math.max(0, Math.floor(box.left) - left), Math.min(w, Math.ceil(box.right) - left)];
    for (let y = Math.max(0, Math.floor(box.top) - top); y < Math.min(h, box.bottom - top); y++)
      if (to > from) staying.fill(1, y * w + from, y * w + to);
  }
  return staying;
}

export const cropMask = (mask: Mask, width: number, { left, top, width: wide, height: high }: Area): Mask => {
  const part = new Float32Array(wide * high);
  for (let y = 0; y < high; y++)
    part.set(mask.subarray((top + y) * width + left, (top + y) * width + left + wide), y * wide);
  return part;
};

/** What the net sees from close by. A view of nearly all of the photo shows no more than the photo does. */
async function seenIn(user: UserPhoto, large: Photo, area: Area): Promise<Mask> {
  const { width: w, height: h } = await user.at();
  const { left, top, width: wide, height: high } = area;
  if (wide * high > w * h * nearlyAll) return cropMask(await user.foreground(), w, area);
  const [across, down] = [large.width / w, large.height / h];
  const close = await crop(large, {
    left: Math.floor(left * across),
    top: Math.floor(top * down),
    width: Math.floor(wide * across),
    height: Math.floor(high * down),
  });
  return resizeMask(await foregroundOf(close), close, wide, high);
}

/**
 * The things that a hasty stroke was meant for, whole and down to their edges: from close by, the net sees a cup on a table as well as
 * somebody in a street. `large` is the photo as large as there is one;
 * `others` are faces and bodies that stay where the stroke has left them.
 */
export async function thingBelow(
  user: UserPhoto,
  large: Photo,
  stroke: Mask,
  others: readonly Box[],
  room = 1.5,
): Promise<Below> {
  const photo = await user.at();
  const { width: w, height: h } = photo;
  const area = viewOf(stroke, photo, room);
  const { left, top, width: wide, height: high } = area;
  const seen = await seenIn(user, large, area);
  const view = await crop(photo, area);
  const painted = cropMask(stroke, w, area);
  const staying = stayingIn(area, photo, stroke, others);
  const found = new Float32Array(seen.length);
  const wanted = total(painted);
  const isSeen = Uint8Array.from(seen, (value) => Number(value > 0.45));
  for (const piece of pieces(isSeen, wide)) {
    let [covered, held, isCut] = [0, 0, false];
    for (const at of piece) {
      covered += painted[at] as number;
      held += staying[at] as number;
      if (staying[at] === beyond) isCut = true;
    }
    if (covered < wanted * 0.1) continue;
    const isHalf = covered > piece.length * 0.35 && covered < piece.length * 0.7;
    // From farther away the rest of it is seen.
    if (isCut && isHalf && room < 1.8) return thingBelow(user, large, stroke, others, 1.8);
    const own = new Float32Array(seen.length);
    for (const at of piece) own[at] = seen[at] as number;
    const isWhole = covered > piece.length * 0.45 && !held;
    const part = isWhole && covered > piece.length * 0.6 ? own : await partOf(view, own, painted, staying);
    const taken = part ?? (isWhole ? own : undefined);
    const shared = taken ? total(taken.map((value, at) => value * (painted[at] as number))) : 0;
    // A finger slips over somebody's sleeve, and who takes out a stick doesn't mean whoever holds it.
    const isMeant = taken && shared > wanted * 0.15 && shared > total(taken) * leastCovered;
    if (isMeant) for (const at of piece) found[at] = taken[at] as number;
    else if (covered > piece.length * 0.35) for (const at of piece) seen[at] = 0;
  }
  const filled = total(found.map((value, at) => value * (painted[at] as number)));
  const inPhoto = (mask: Mask) => {
    const out = new Float32Array(w * h);
    for (let y = 0; y < high; y++) out.set(mask.subarray(y * wide, (y + 1) * wide), (top + y) * w + left);
    return out;
  };
  const near = grow(found, wide, high, Math.max(wide, high) / 40);
  const rest = new Float32Array(seen.length);
  for (let at = 0; at < seen.length; at++) {
    const more = (seen[at] as number) - (found[at] as number);
    // Between the two is a soft edge, which goes, and so do single hairs.
    rest[at] = Math.max(smooth(0.5, 0.9, more), smooth(0.15, 0.4, more) * (1 - (near[at] as number)));
    const hair = smooth(0.02, 0.12, seen[at] as number) * (near[at] as number) * (1 - (rest[at] as number));
    if (!isSeen[at]) found[at] = Math.max(found[at] as number, hair);
  }
  return { own: inPhoto(found), others: inPhoto(rest), isAll: filled > wanted * leastFilled };
}
