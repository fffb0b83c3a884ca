import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { kindsOf } from '../base/kinds.ts';
import { outlineIn } from '../base/outline.ts';
import { type Area, crop, type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { grow, pieces, soften, strokeWidth } from '../base/planes.ts';
import { withTail } from '../base/tails.ts';
import { isOnItsOwn, thingsIn } from '../base/things.ts';
import { Refusal } from '../refusal.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import type { UserPhoto } from '../user-photo.ts';
import { cutOffBelow, everybody, toldApart } from './bodies.ts';
import { isSpot, keepWhole, onlyPart } from './on-people.ts';
import { shadowOf } from './shadow.ts';
import { leftOut, thingBelow } from './thing-below.ts';
import { animalIn, hidesSome, leavesMost, withCrumbs, withHands, withWholeFigure } from './whole-figure.ts';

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
  const near = grow(stroke, w, h, Math.min(far / 60, Math.max(1.5, strokeWidth(stroke, photo.width) / 4)));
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

/** A hasty finger leaves gaps between its strokes. */
function withoutGaps(stroke: Mask, size: Size): Mask {
  const { width: w, height: h } = size;
  const wide = Math.min(Math.max(w, h) / 100, strokeWidth(stroke, size.width) / 6);
  const closed = grow(grow(stroke, w, h, wide), w, h, -wide);
  const full = stroke.map((value, at) => Math.max(value, closed[at] as number));
  const most = full.reduce((sum, value) => sum + value, 0) / 12;
  for (const gap of pieces(new Uint8Array(full.map((value) => (value < 0.5 ? 1 : 0))), w))
    if (gap.length < most) for (const at of gap) full[at] = 1;
  return full;
}

/** Leaves some room beside those who stay: where two touch, nobody knows to the pixel whose arm it is. */
function withBodies(rim: Mask, stroke: Mask, who: Uint8Array, { width: w, height: h }: Size): Mask {
  const far = Math.max(w, h);
  const outlineOf = (wanted: number, wider: number) => grow(maskOf(who, wanted), w, h, wider);
  // Loose hair stands around an outline.
  const [gone, others] = [outlineOf(1, far / 130), outlineOf(2, far / 80)];
  const [near, deep] = [grow(stroke, w, h, far / 35), soften(stroke, w, h, far / 50)];
  return rim.map((value, at) => {
    // A finger slips over who stands beside, but not far.
    if (who[at] === 2) return (stroke[at] as number) * smooth(0.85, 0.95, deep[at] as number);
    return Math.max(value, (gone[at] as number) * (near[at] as number) * (1 - (others[at] as number)));
  });
}

const maskOf = (who: Uint8Array, wanted: number): Mask => new Float32Array(who).map((one) => Number(one === wanted));
const total = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);

/** Of what is seen in a photo all that a stroke has only touched: a stain on a shirt lies within somebody, not beside them. */
function besideOnly(stroke: Mask, seen: readonly Mask[], { width }: Size): Mask {
  const all = new Float32Array(stroke.length);
  for (const mask of seen) {
    const touched = total(mask.map((value, at) => value * (stroke[at] as number)));
    if (touched >= total(stroke) * 0.4) continue;
    for (const piece of pieces(
      Uint8Array.from(mask, (value) => Number(value > 0.02)),
      width,
    )) {
      // Somebody tiny on a beach lies within a stroke as well.
      if (piece.filter((at) => (stroke[at] as number) > 0.5).length > piece.length * 0.7) continue;
      for (const at of piece) all[at] = Math.max(all[at] as number, mask[at] as number);
    }
  }
  return all;
}

/** Loose hair, and the darkness below a shoe, lie beside what is seen of somebody: it goes where it was painted over. */
function withFringe(thing: Mask, stroke: Mask, { width: w, height: h }: Size): Mask {
  const far = Math.max(w, h);
  const [near, around] = [grow(thing, w, h, far / 250), grow(thing, w, h, far / 120)];
  return near.map((value, at) => Math.max(value, (around[at] as number) * (stroke[at] as number)));
}

/** What goes with a stroke where nobody knows what it was meant for: all of it, and a few pixels more. */
async function aroundStroke(
  photo: Photo,
  stroke: Mask,
  { who, isAnyoneOut, worn }: { who: Uint8Array; isAnyoneOut: boolean; worn: number },
): Promise<Mask> {
  const found = await rimOf(photo, stroke);
  const full = found.map((value, at) => Math.max(value, stroke[at] as number));
  // Who paints over a bench doesn't mean those who walk past it.
  return isAnyoneOut
    ? withBodies(full, stroke, who, photo)
    : full.map((value, at) => (worn < 0.5 && who[at] === 2 ? (stroke[at] as number) : value));
}

/** Up to this share of a stroke, whoever lies below it was not meant. */
const mostSlipped = 0.15;

/** How much of somebody's outline may lie on those who stay. */
const mostTouched = 0.1;

export interface Taken {
  hole: Mask;
  kinds: Uint8Array;
  /** Whether somebody goes, a thing, or something on people who stay. */
  what: 'somebody' | 'something' | 'worn';
}

/**
 * What a stroke was meant for, and what each pixel of the photo belongs to once that is gone. Somebody who is taken out goes
 * wholly and with their shadow, and who stands beside stays whole.
 */
export async function takenBy(user: UserPhoto, painted: Mask, longest: number): Promise<Taken> {
  const [photo, large] = [await user.at(), await user.at(longest)];
  const { width: w, height: h } = photo;
  const drawn = withoutGaps(await resizeMask(painted, large, w, h), photo);
  const half = await cutOffBelow(user, drawn);
  if (half) return { ...half, hole: await resizeMask(half.hole, photo, large.width, large.height), what: 'somebody' };
  const stroke = await withWholeFigure(user, drawn);
  const seen = await thingsIn(user);
  const people = seen.filter(({ kind }) => kind === 0);
  const faces = await user.faces();
  const below = await thingBelow(user, large, stroke, [...faces, ...leftOut(seen.filter(isOnItsOwn), stroke, photo)]);
  const all = await everybody(user);
  // Shoulders in the colours of the ground may be missing from what is seen of somebody.
  const unseen = stroke.map(
    (value, at) => value * Math.max(0, (all[at] as number) - (below.own[at] as number) - (below.others[at] as number)),
  );
  const isSomebody = faces.some(({ left, right, top, bottom }) =>
    [0.25, 0.5, 0.75].every((share) => {
      const y = Math.round(top + (bottom - top) * share);
      return (stroke[y * w + Math.round((left + right) / 2)] ?? 0) > 0.5;
    }),
  );
  const isMore = isSomebody && total(unseen) > total(stroke) * 0.25;
  const whole = isMore ? below.own.map((value, at) => Math.max(value, unseen[at] as number)) : below.own;
  const thing = below.isAll ? whole : undefined;
  const things = seen.filter(({ kind }) => kind > 0);
  if (!thing && leavesMost(stroke, things, w))
    throw new Refusal('The gap would show here. Paint over something with a calmer background.');
  const beside = thing ? below.others : besideOnly(stroke, [below.others, await user.foreground()], photo);
  const others = beside.map((value, at) => value * (1 - (below.own[at] as number)));
  const meant =
    thing ?? stroke.map((value, at) => Math.max(value * (1 - (others[at] as number)), below.own[at] as number));
  const { who, isAnyoneOut } = await toldApart(user, meant, others);
  const worn = total(meant.map((value, at) => (who[at] ? value : 0))) / total(meant);
  const found = thing ? withFringe(thing, stroke, photo) : await aroundStroke(photo, meant, { who, isAnyoneOut, worn });
  const animal = thing && animalIn(found, seen, w);
  const full = animal ? await withTail(photo, found, animal) : found;
  const foreground = await user.foreground();
  const meantOnly = full.map((value, at) => value * (1 - (others[at] as number)));
  if (hidesSome(meantOnly, seen, w))
    throw new Refusal('The gap would show here. Paint over something with a calmer background.');
  const crumbless = withCrumbs(
    meantOnly,
    all.map((value, at) => Math.max(value, foreground[at] as number)),
    seen,
    w,
  );
  const own = isAnyoneOut ? withHands(crumbless, all, seen, photo) : crumbless;
  const parts = !isAnyoneOut && worn > 0.02 ? await partsOf(photo, all, faces) : undefined;
  if (isAnyoneOut) keepWhole(own, all, { bodies: people, faces }, photo);
  else if (parts && worn > mostSlipped && !(await isSpot(own, all, parts, faces, photo))) throw onlyPart(all);
  // A finger that slips over somebody leaves them whole, but somebody tiny on a beach goes.
  if (worn <= mostSlipped && !isAnyoneOut)
    for (const piece of pieces(
      Uint8Array.from(all, (value) => Number(value > 0.3)),
      w,
    ))
      if (piece.filter((at) => (own[at] as number) > 0.5).length < piece.length * 0.6)
        for (const at of piece) own[at] = 0;
  if (isAnyoneOut || worn < 0.1) {
    const staying = others.map((value, at) => Math.max(value, Number(who[at] === 2)));
    const shadow = await shadowOf(photo, own, staying, stroke);
    for (let at = 0; at < own.length; at++)
      own[at] = Math.max(own[at] as number, (shadow[at] as number) * (1 - (staying[at] as number)));
  }
  const hole = await resizeMask(own, photo, large.width, large.height);
  const open = grow(await resizeMask(hole, large, w, h), w, h, 3);
  const edge = grow(open, w, h, Math.max(w, h) / 130).map((value, at) => value * (1 - (open[at] as number)));
  // What stands beside a gap isn't copied into it, but a table goes on below a cup.
  const isAround = total(edge.map((value, at) => value * (others[at] as number))) > total(edge) * 0.3;
  const spared = isAround ? all : all.map((value, at) => Math.max(value, others[at] as number));
  // Whoever is taken out leaves the ground; all else that was painted over keeps being what it is.
  if (isAnyoneOut) {
    const kinds = new Uint8Array(spared.map((value, at) => (value > 0.5 && (open[at] as number) < 0.02 ? 1 : 0)));
    const staying = faces.filter(
      ({ left, right, top, bottom }) => !open[Math.round((top + bottom) / 2) * w + Math.round((left + right) / 2)],
    );
    // A passer-by stands farther away. Behind a friend who is as near as the others, and touches them, they would miss an arm.
    const isNear = total(open) > (0.6 * total(new Float32Array(kinds))) / Math.max(1, staying.length);
    const touched = total(edge.map((value, at) => value * (kinds[at] as number))) / total(edge);
    if (isNear && touched > mostTouched) throw new Refusal('Choose a photo where people stand apart.');
    return { hole, kinds, what: 'somebody' };
  }
  return { hole, kinds: kindsOf(spared, parts, open, w), what: worn < 0.1 ? 'something' : 'worn' };
}
