import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { oddsOf } from './odds.ts';
import type { Mask, Photo } from './photo.ts';
import { above, pieces, soften } from './planes.ts';
import { besideOf, neighbours, partedIn } from './seams.ts';
import { type Box, findThings, type Recognised } from './things.ts';

/** So sure has the detector to be of half a neighbour, and so sure that there is no doubt. */
const [leastSure, sure] = [0.1, 0.25];

/** What parts people is sought among those pixels; whose face it is can't go to anybody else. */
const surely = 1e6;

/** How sure the foreground is. */
const sureAt = (seen: number) => oddsOf(seen, 0.01, 0.995);

/** Whether a face is seen, and not just a slice of it at a side of the photo. */
const isWhole = ({ left, right, top, bottom }: Box, { width, height }: Photo) =>
  Math.min(width, right) - Math.max(0, left) > 0.8 * (right - left) &&
  Math.min(height, bottom) - Math.max(0, top) > 0.8 * (bottom - top);

/** The frames of people in a photo and in its mirror image, for a copy of that size: half of somebody is often only seen in one of them. */
export async function lookForPeople(photo: Photo, scale: number): Promise<Recognised[][]> {
  const looks = [await findThings(photo, leastSure), await findThings(photo, leastSure, true)];
  return looks.map((things) =>
    things
      .filter(({ kind }) => kind === 0)
      .map(({ left, right, top, bottom, ...thing }) => ({
        ...thing,
        left: left * scale,
        right: right * scale,
        top: top * scale,
        bottom: bottom * scale,
      })),
  );
}

/** How likely somebody whom a side of the photo cuts off is at each pixel, by the frames of people without a whole face. */
function strangersIn({ width: w, height: h }: Photo, faces: readonly Face[], looks: readonly Recognised[][]): Mask {
  const found = new Float32Array(w * h);
  for (const look of looks) {
    const most = new Float32Array(w * h);
    for (const { left, right, top, bottom, score } of look) {
      const isLeft = left < w * 0.03;
      if (!isLeft && right < w * 0.97) continue;
      const isOf = (face: Face) =>
        left < (face.left + face.right) / 2 &&
        right > (face.left + face.right) / 2 &&
        top < face.bottom &&
        bottom > face.top;
      if (faces.some(isOf)) continue;
      for (let y = Math.max(0, Math.ceil(top)); y < h; y++)
        for (let x = Math.max(0, Math.ceil(left)); x < Math.min(w, right); x++) {
          const deep = (isLeft ? right - x : x - left) / (right - left);
          most[y * w + x] = Math.max(most[y * w + x] as number, clamp(deep * 2) * clamp(score / sure));
        }
    }
    for (let at = 0; at < found.length; at++) found[at] = (found[at] as number) + (most[at] as number) / looks.length;
  }
  return found;
}

/** How sure the foreground is of somebody's face and chest: the odds, above zero for yes. */
export function sureOf({ left, right, top, bottom }: Face, foreground: Mask, { width, height }: Photo): number {
  let [sum, all] = [0, 1];
  for (let y = Math.max(0, Math.floor(top)); y < Math.min(height, bottom * 2 - top); y++)
    for (
      let x = Math.max(0, Math.floor(left * 0.75 + right * 0.25));
      x < Math.min(width, left * 0.25 + right * 0.75);
      x++
    ) {
      sum += sureAt(foreground[y * width + x] as number);
      all++;
    }
  return sum / all;
}

/**
 * Half neighbours whom a side of the photo cuts off: those without a whole face. They are parted from the others where that costs least:
 * where colours change, and where the foreground gets less sure than it is of the others' faces.
 */
export function cutOffIn(
  people: Mask,
  foreground: Mask,
  photo: Photo,
  all: readonly Face[],
  looks: readonly Recognised[][],
): Mask | undefined {
  const { data, width: w } = photo;
  const faces = all.filter((face) => isWhole(face, photo));
  if (!faces.length) return;
  const strangers = strangersIn(photo, faces, looks);
  const inside: number[] = [];
  for (let at = 0; at < people.length; at++) if ((people[at] as number) > 0.1) inside.push(at);
  const doubt = 0.7 * Math.max(0.5, Math.min(...faces.map((face) => sureOf(face, foreground, photo))));
  /** Below a face is its own body, the farther aside the less surely. */
  const ownAt = (x: number, y: number) =>
    Math.max(
      ...faces.map(({ left, right, top, bottom }) => {
        const [aside, tall] = [Math.abs(x - (left + right) / 2), bottom - top];
        const isFace = Math.hypot(aside / (right - left), (y - (top + bottom) / 2) / tall) < 0.5;
        if (isFace || (y > bottom && aside < tall * 0.35)) return surely;
        return y > bottom + tall * 0.25 ? 8 * smooth(0.95, 0.6, aside / tall) : 0;
      }),
    );
  const beside = neighbours(inside, w, people.length);
  const [bonds, cost] = [new Int32Array(inside.length * 4), new Int32Array(inside.length)];
  for (const [turn, at] of inside.entries()) {
    const more = sureAt(foreground[at] as number) - doubt;
    const theirs = strangers[at] as number;
    const own = ownAt(at % w, Math.floor(at / w));
    cost[turn] = own === surely ? surely : Math.round(2 * more - 4 * theirs + (5 + own) * (1 - theirs) ** 2);
    for (const [way, next] of besideOf(at, w, people.length).entries()) {
      if ((beside[turn * 4 + way] as number) < 0) continue;
      let off = 0;
      for (let part = 0; part < 3; part++)
        off += ((data[at * 3 + part] as number) - (data[next * 3 + part] as number)) ** 2;
      bonds[turn * 4 + way] = Math.round(4 + 250 * Math.exp(-off / 400));
    }
  }
  const parted = new Uint8Array(people.length);
  for (const [turn, side] of partedIn(beside, bonds, cost).entries()) parted[inside[turn] as number] = side;
  const found = new Float32Array(people.length);
  const least = Math.min(...faces.map(({ top, bottom }) => bottom - top)) * 0.3;
  const eyes = Math.min(...faces.map(({ top, bottom }) => (top + bottom) / 2));
  for (const piece of pieces(parted, w)) {
    const isStranger = piece.filter((at) => (strangers[at] as number) > 0.05).length > piece.length / 2;
    // The detector misses some. What is lower than a face may be a dark sleeve that the foreground doesn't see.
    const isBeside =
      piece.some((at) => at < eyes * w) && piece.filter((at) => at % w === 0 || at % w === w - 1).length > least;
    if (isStranger || isBeside) for (const at of piece) found[at] = 1;
  }
  if (!found.includes(1)) return;
  // The cheapest way goes in steps.
  return soften(found, w, photo.height, w / 80).map((value) => smooth(0.35, 0.65, value));
}

/** Where the middle of each face is. What hangs together with none of them is nobody's. */
export const nosesOf = (faces: readonly Face[], width: number): number[] =>
  faces.map(({ left, right, top, bottom }) => Math.round((top + bottom) / 2) * width + Math.round((left + right) / 2));

/** Leaves out what only a thread holds to somebody with a face: more of a neighbour. */
export function withoutLoose(people: Mask, { width, height }: Photo, faces: readonly Face[]): Mask {
  const thread = Math.min(...faces.map(({ top, bottom }) => bottom - top)) / 10;
  const solid = above(soften(people, width, height, thread), 0.8);
  const noses = nosesOf(faces, width);
  const [held, loose] = [new Float32Array(people.length), new Float32Array(people.length)];
  for (const piece of pieces(solid, width)) {
    const to = noses.some((nose) => piece.includes(nose)) ? held : loose;
    for (const at of piece) to[at] = 1;
  }
  if (!loose.includes(1)) return people;
  const [own, other] = [soften(held, width, height, thread * 2), soften(loose, width, height, thread * 2)];
  return people.map((value, at) => ((other[at] as number) > (own[at] as number) ? 0 : value));
}
