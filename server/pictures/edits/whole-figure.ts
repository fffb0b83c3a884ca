import type { Size } from '../../art/kit/picture.ts';
import type { Mask } from '../base/photo.ts';
import { grow, pieces, strokeWidth } from '../base/planes.ts';
import { areaOf, type Box, isOnItsOwn, type Thing, thingsIn } from '../base/things.ts';
import type { UserPhoto } from '../user-photo.ts';
import { everybody } from './bodies.ts';

/** How much of a hasty stroke lies on what it was meant for, and how far it goes across that: less is a stain or a badge. */
const [enough, across, acrossSomebody] = [0.36, 0.5, 0.8];
/** A thinner line than this, in widths of a figure, follows a wire or a scratch. */
const thinnest = 0.06;

const frameOf = (places: readonly number[], width: number): Box => {
  const frame = { left: width, top: Number.POSITIVE_INFINITY, right: 0, bottom: 0 };
  for (const at of places) {
    const [x, y] = [at % width, Math.floor(at / width)];
    frame.left = Math.min(frame.left, x);
    frame.right = Math.max(frame.right, x + 1);
    frame.top = Math.min(frame.top, y);
    frame.bottom = Math.max(frame.bottom, y + 1);
  }
  return frame;
};

const common = (a: Box, b: Box): number =>
  Math.max(0, Math.min(a.right, b.right) - Math.max(a.left, b.left)) *
  Math.max(0, Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top));

/** And how much of a figure it covers: less is only the stick that somebody holds. */
const leastCovered = 0.15;

/** How many people such frames hold: somebody may have several, and a face within. */
function countIn(frames: readonly Box[]): number {
  const known: Box[] = [];
  for (const one of frames)
    if (known.every((other) => common(one, other) < Math.min(areaOf(one), areaOf(other)) * 0.5)) known.push(one);
  return known.length;
}

const isAnimal = ({ kind }: Thing) => kind > 13 && kind < 24;
/** Whether two frames are of one thing, which may have been recognised as a horse and as a cow. A dog sits before a bicycle. */
function isSame(one: Thing, other: Thing): boolean {
  const shared = common(one, other);
  const isAlike = (one.kind === 0) === (other.kind === 0) && isAnimal(one) === isAnimal(other);
  return shared > (isAlike ? Math.min(areaOf(one), areaOf(other)) * 0.5 : (areaOf(one) + areaOf(other)) * 0.38);
}

/** Whether a stroke goes down or across the middle of a frame, and hardly beyond it. */
function isThrough(stroke: Mask, hint: Box, frame: Box, width: number): boolean {
  const [wide, high] = [frame.right - frame.left, frame.bottom - frame.top];
  const isLong = (hint.bottom - hint.top) / high > across || (hint.right - hint.left) / wide > acrossSomebody;
  if (!isLong || common(hint, frame) < areaOf(hint) * 0.6) return false;
  let [covered, all] = [0, 1];
  for (let y = Math.floor(frame.top + high * 0.3); y < frame.top + high * 0.7; y++)
    for (let x = Math.floor(frame.left + wide * 0.35); x < frame.left + wide * 0.65; x++, all++)
      if ((stroke[y * width + x] as number) > 0.5) covered++;
  return covered > all * 0.4;
}

/** Of a figure in which several touch, a stroke through one of them also means what lies in nobody else's frame. */
function withOwnPart(stroke: Mask, hint: Box, figure: readonly number[], frames: readonly Box[], width: number): Mask {
  const [own, others]: [Box[], Box[]] = [[], []];
  for (const frame of frames) (isThrough(stroke, hint, frame, width) ? own : others).push(frame);
  if (!own.length) return stroke;
  const isIn = (some: readonly Box[], at: number) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    return some.some(({ left, right, top, bottom }) => x >= left && x <= right && y >= top && y <= bottom);
  };
  const all = stroke.slice();
  for (const at of figure) if (isIn(own, at) && !isIn(others, at)) all[at] = 1;
  return all;
}

/**
 * A stroke through the middle of somebody, of a pet or of a thing is meant for all of it: then all of it counts as painted over.
 * Of those who touch, only what surely belongs to one of them.
 */
export async function withWholeFigure(user: UserPhoto, stroke: Mask): Promise<Mask> {
  const { width: w } = await user.at();
  const painted = [...stroke.keys()].filter((at) => (stroke[at] as number) > 0.5);
  const hint = frameOf(painted, w);
  const bodies = await everybody(user);
  const figureIn = (seen: Mask) => {
    const isSeen = Uint8Array.from(seen, (value) => Number(value > 0.5));
    return pieces(isSeen, w).find(
      (piece) => piece.filter((at) => (stroke[at] as number) > 0.5).length > painted.length * enough,
    );
  };
  const body = figureIn(bodies);
  const figure = body ?? figureIn(await user.foreground());
  if (!figure) return stroke;
  const whole = frameOf(figure, w);
  // Who follows a lead, a stick or a cable goes past whoever is before it, or holds it.
  const isPassing = (places: readonly number[]) =>
    places.filter((at) => (stroke[at] as number) > 0.5).length < places.length * leastCovered;
  const things = (await thingsIn(user)).filter(isOnItsOwn);
  const isWithin = (one: Box) => common(one, whole) > areaOf(one) * 0.6;
  const people = countIn([...things.filter(({ kind }) => kind === 0), ...(await user.faces())].filter(isWithin));
  const isPair = things.filter(isWithin).some((one, _, all) => all.some((other) => !isSame(one, other)));
  if (people > (body ? 1 : 0) || isPair) {
    // An arm may only hang together with its body through clothes as dark as the room.
    const seen = body ? [...bodies.keys()].filter((at) => (bodies[at] as number) > 0.5) : figure;
    const own = withOwnPart(stroke, hint, seen, things, w);
    return isPassing(seen.filter((at) => (own[at] as number) > 0.5)) ? stroke : own;
  }
  if (isPassing(figure)) return stroke;
  const [wide, high] = [whole.right - whole.left, whole.bottom - whole.top];
  const isAcross =
    (hint.bottom - hint.top) / high > across || (hint.right - hint.left) / wide > (body ? acrossSomebody : across);
  if (!isAcross || strokeWidth(stroke, w) < Math.min(wide, high) * thinnest) return stroke;
  const all = stroke.slice();
  for (const at of figure) all[at] = 1;
  return all;
}

/** Whether a stroke goes across something that was recognised, and leaves most of it: a sofa would stay without its seat. */
export function leavesMost(stroke: Mask, things: readonly Box[], width: number): boolean {
  const painted = [...stroke.keys()].filter((at) => (stroke[at] as number) > 0.5);
  const hint = frameOf(painted, width);
  return things.some((thing) => {
    const isAcross =
      hint.right - hint.left > (thing.right - thing.left) * across ||
      hint.bottom - hint.top > (thing.bottom - thing.top) * across;
    return isAcross && common(hint, thing) > areaOf(hint) * 0.8 && painted.length < areaOf(thing) * 0.4;
  });
}

/** The pixels of a mask that lie within a frame. */
function within(mask: Mask, { left, top, right, bottom }: Box, width: number): number[] {
  const places: number[] = [];
  for (let y = Math.floor(top); y < Math.floor(bottom); y++)
    for (let x = Math.floor(left); x < Math.floor(right); x++)
      if ((mask[y * width + x] as number) > 0.5) places.push(y * width + x);
  return places;
}

/** The animal that goes, if one does. */
export const animalIn = (hole: Mask, things: readonly Thing[], width: number): Thing | undefined =>
  things.find((thing) => isAnimal(thing) && within(hole, thing, width).length > areaOf(thing) * 0.35);

/**
 * What is left of somebody who goes, such as a hand beyond a thin wrist: small pieces of what was `seen`, within their frame. Of an
 * animal also its other half, unless that is another one.
 */
export function withCrumbs(hole: Mask, seen: Mask, things: readonly Thing[], width: number): Mask {
  const shareOf = (thing: Thing) => within(hole, thing, width).length / (within(seen, thing, width).length + 1);
  const gone = things.filter((thing) => isOnItsOwn(thing) && shareOf(thing) > (isAnimal(thing) ? 0.45 : 0.8));
  if (!gone.length) return hole;
  const staying = things.filter((thing) => isOnItsOwn(thing) && !gone.some((one) => isSame(one, thing)));
  const all = hole.reduce((sum, value) => sum + value, 0);
  const whole = hole.slice();
  const isLeft = Uint8Array.from(seen, (value, at) => Number(value > 0.3 && (hole[at] as number) < 0.5));
  for (const piece of pieces(isLeft, width)) {
    const frame = frameOf(piece, width);
    const isIn = (thing: Thing) => common(frame, thing) > areaOf(frame) * 0.7;
    const isHalf = gone.some((thing) => isAnimal(thing) && isIn(thing)) && !staying.some(isIn);
    if (piece.length < all * (isHalf ? 1 : 0.05) && gone.some(isIn)) for (const at of piece) whole[at] = 1;
  }
  return whole;
}

/**
 * A hand that a stroke has left of somebody, or a friend's on their shoulder, would hang in the air: small pieces of `people` that
 * touch what goes, unless they are somebody far away.
 */
export function withHands(hole: Mask, people: Mask, things: readonly Thing[], { width, height }: Size): Mask {
  const most = hole.reduce((sum, value) => sum + value, 0) * 0.06;
  const near = grow(hole, width, height, Math.max(width, height) / 150);
  const whole = hole.slice();
  const isLeft = Uint8Array.from(people, (value, at) => Number(value > 0.4 && (hole[at] as number) < 0.5));
  for (const piece of pieces(isLeft, width)) {
    if (piece.length > most || !piece.some((at) => (near[at] as number) > 0.5)) continue;
    const frame = frameOf(piece, width);
    const isSomebody = things.some((one) => one.kind === 0 && common(one, frame) > areaOf(one) * 0.5);
    if (!isSomebody) for (const at of piece) whole[at] = 1;
  }
  return whole;
}

/** Of what takes less of a photo nobody sees that some is missing. */
const leastSeen = 0.02;

/** Whether much of an animal or a car would go that stands behind what was painted over: half a bicycle would stay. */
export const hidesSome = (hole: Mask, things: readonly Thing[], width: number): boolean =>
  things.some((thing) => {
    if (thing.kind === 0 || !isOnItsOwn(thing) || areaOf(thing) < hole.length * leastSeen) return false;
    const gone = within(hole, thing, width);
    // What goes from one side of its frame to the other is the thing itself.
    return gone.length > areaOf(thing) * 0.15 && areaOf(frameOf(gone, width)) < areaOf(thing) * 0.8;
  });
