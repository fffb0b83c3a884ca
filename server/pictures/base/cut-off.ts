import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { oddsOf } from './odds.ts';
import type { Mask, Photo } from './photo.ts';
import { above, colourPlane, pieces, soften } from './planes.ts';
import { besideOf, neighbours, partedIn } from './seams.ts';
import { coloursOf } from './seen-people.ts';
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

/** Into so many steps each colour is told apart. */
const steps = 20;

/** How much of what lies at the sides of a photo has colours that nobody has farther within: a neighbour's clothes, or a cushion. */
function unlikeIn(people: Mask, photo: Photo, faces: readonly Face[], tall: number): Mask {
  const { width: w, height: h } = photo;
  /** Locks have many colours. */
  const isHead = (x: number, y: number) =>
    faces.some(
      ({ left, right, top, bottom }) =>
        Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) < (bottom - top) * 1.2,
    );
  const wide = Math.min(w / 5, tall / 2);
  const colours = coloursOf(photo.data, photo, 2, steps);
  const own = new Float32Array(steps ** 3);
  let all = 1;
  for (let at = 0; at < colours.length; at++) {
    const x = at % w;
    if (Math.min(x, w - 1 - x) < wide || (people[at] as number) < 0.9) continue;
    const colour = colours[at] as number;
    own[colour] = (own[colour] as number) + 1;
    all++;
  }
  const found = new Float32Array(w * h);
  for (let at = 0; at < found.length; at++) {
    const x = at % w;
    if ((people[at] as number) > 0.1 && Math.min(x, w - 1 - x) < wide && !isHead(x, Math.floor(at / w)))
      found[at] =
        smooth(wide, wide * 0.6, Math.min(x, w - 1 - x)) *
        smooth(0.0015, 0.0002, (own[colours[at] as number] as number) / all);
  }
  const soft = soften(found, w, h, 2);
  // A badge or a scarf is shorter, and a garment's own folds are only unlike here and there.
  for (const piece of pieces(above(soft, 0.1), w)) {
    let [atSide, sum] = [0, 0];
    for (const at of piece) {
      if (at % w === 0 || at % w === w - 1) atSide++;
      sum += soft[at] as number;
    }
    if (atSide < tall * 0.8 || sum < piece.length * 0.7) for (const at of piece) soft[at] = 0;
  }
  return soft;
}

/** How much colours change across each pixel, and down. Noise is no edge, and a soft edge is one all the same. */
function changesIn(photo: Photo): [across: Float32Array, down: Float32Array] {
  const { width: w, height: h } = photo;
  const changes = [new Float32Array(w * h), new Float32Array(w * h)] as [Float32Array, Float32Array];
  for (let part = 0; part < 3; part++) {
    const plane = soften(colourPlane(photo, part), w, h, 1);
    for (let y = 0, at = 0; y < h; y++)
      for (let x = 0; x < w; x++, at++) {
        const [left, right] = [x ? at - 1 : at, x < w - 1 ? at + 1 : at];
        const [up, low] = [y ? at - w : at, y < h - 1 ? at + w : at];
        changes[0][at] = (changes[0][at] as number) + ((plane[right] as number) - (plane[left] as number)) ** 2;
        changes[1][at] = (changes[1][at] as number) + ((plane[low] as number) - (plane[up] as number)) ** 2;
      }
  }
  return changes;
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
  const { width: w } = photo;
  const faces = all.filter((face) => isWhole(face, photo));
  if (!faces.length) return;
  const strangers = strangersIn(photo, faces, looks);
  const shortest = Math.min(...faces.map(({ top, bottom }) => bottom - top));
  const unlike = unlikeIn(people, photo, faces, shortest);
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
  const [across, down] = changesIn(photo);
  /** From 0 where colours change to 1 where they go on. */
  const bondOf = (at: number, next: number, way: number) => {
    const change = way < 2 ? across : down;
    return Math.exp(-300 * Math.max(change[at] as number, change[next] as number));
  };
  const [bonds, cost] = [new Int32Array(inside.length * 4), new Int32Array(inside.length)];
  for (const [turn, at] of inside.entries()) {
    const more = sureAt(foreground[at] as number) - doubt;
    const other = unlike[at] as number;
    const theirs = Math.max(strangers[at] as number, other);
    const own = ownAt(at % w, Math.floor(at / w));
    cost[turn] =
      own === surely ? surely : Math.round(2 * more - 8 * other - 4 * theirs + (5 + own) * (1 - theirs) ** 2);
    for (const [way, next] of besideOf(at, w, people.length).entries()) {
      if ((beside[turn * 4 + way] as number) < 0) continue;
      bonds[turn * 4 + way] = Math.round(4 + 250 * bondOf(at, next, way));
    }
  }
  const parted = new Uint8Array(people.length);
  /** How much of a cut around some pixels goes through even colours. */
  const evenAround = (piece: readonly number[]) => {
    let [rim, even] = [1, 0];
    for (const at of piece)
      for (const [way, next] of besideOf(at, w, people.length).entries()) {
        if (next < 0 || parted[next] || (people[next] as number) <= 0.1) continue;
        rim++;
        even += bondOf(at, next, way);
      }
    return even / rim;
  };
  for (const [turn, side] of partedIn(beside, bonds, cost).entries()) parted[inside[turn] as number] = side;
  const found = new Float32Array(people.length);
  const eyes = Math.min(...faces.map(({ top, bottom }) => (top + bottom) / 2));
  for (const piece of pieces(parted, w)) {
    const isStranger = piece.filter((at) => (strangers[at] as number) > 0.05).length > piece.length / 2;
    const atSide = piece.filter((at) => at % w === 0 || at % w === w - 1).length;
    // The detector misses some. What is lower than a face may be a dark sleeve that the foreground doesn't see.
    const isBeside = piece.some((at) => at < eyes * w) && atSide > shortest * 0.3;
    // A shirt in the shade goes on where a neighbour's ends.
    const isUnlike =
      piece.reduce((sum, at) => sum + (unlike[at] as number), 0) > piece.length * 0.6 && evenAround(piece) < 0.2;
    if (isStranger || isBeside || isUnlike) for (const at of piece) found[at] = 1;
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
