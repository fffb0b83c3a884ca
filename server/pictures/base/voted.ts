import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { cutOffIn, lookForPeople, withoutLoose } from './cut-off.ts';
import { type Face, placedFace } from './faces.ts';
import { likely, oddsOf } from './odds.ts';
import { see, side } from './parts.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { above, edgesOf, flood, pieces, restOf, soften, times } from './planes.ts';
import { inPhoto, isSeen, strangeIn } from './seen-people.ts';
import { shouldersIn } from './shoulders.ts';
import { withoutSpecks } from './specks.ts';
import type { Recognised } from './things.ts';
import { ask, look, outputOf, type View } from './vision.ts';

/** Pixels of the longer side in which it is decided who is somebody. */
const longest = 320;

/** What the net of people's parts gives for the plain ground, and for somebody. */
const [ground, somebody] = [0.09, 0.95];

/** In a group, heads seen from close by hide those behind them, and somebody at its end may be cut off by the photo. */
const areFew = (faces: readonly Face[]) => faces.length < 3;

/**
 * All of the photo, and squares around bodies and heads: sleeves and dark clothes of small people are only a few pixels to the nets. Squeezed
 * into a square, a tall photo shows them nobody whom they know.
 */
function viewsOf({ width, height }: Size, faces: readonly Face[]): View[] {
  const all = Math.max(width, height);
  const near = faces.slice(0, 6).flatMap(({ left, right, top, bottom }) => {
    const [x, tall] = [(left + right) / 2, bottom - top];
    const body = { x, y: top + tall * 3.2, width: tall * 8, height: tall * 8 };
    return areFew(faces) ? [body, { x, y: top + tall * 0.9, width: tall * 3.6, height: tall * 3.6 }] : [body];
  });
  return [
    { x: width / 2, y: height / 2, width: Math.max(width, height), height },
    ...near.filter((view) => view.width < all * 0.9),
  ];
}

/** What both nets for people see, in a small copy of the photo. */
async function seenBy(photo: Photo, small: Size, faces: readonly Face[]): Promise<{ person: Mask; selfie: Mask }> {
  const { width: w, height: h } = small;
  const scale = w / photo.width;
  const [person, selfie] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (const [index, view] of viewsOf(photo, faces).entries()) {
    const [x, y, wide, high] = [view.x * scale, view.y * scale, view.width * scale, view.height * scale];
    const own = outputOf(await ask('selfie', side, look(photo, view, side)), side * side);
    for (const [found, plane] of [
      [(await see(photo, view)).person, person],
      [own, selfie],
    ] as const) {
      const seen = await inPhoto(found, { x, y, width: wide, height: high }, small);
      for (let at = 0; at < plane.length; at++) {
        const edge = 2 * Math.max(Math.abs((at % w) - x) / wide, Math.abs(Math.floor(at / w) - y) / high);
        if (index && edge > 1) continue;
        const known = plane[at] as number;
        const more = (seen[at] as number) - known;
        // From close by more is seen, but whose head is outside of the view may be missed.
        const share = index ? smooth(1, 0.7, edge) * (more > 0 ? 1 : smooth(0.7, 0.5, known)) : 1;
        plane[at] = known + more * share;
      }
    }
  }
  return { person, selfie };
}

/** How many pixels away the next body is. */
function farFrom(person: Mask, w: number): Mask {
  const far = person.map((seen) => (seen > 0.5 ? 0 : person.length));
  for (const way of [1, -1])
    for (let turn = 0; turn < far.length; turn++) {
      const at = way > 0 ? turn : far.length - 1 - turn;
      const x = at % w;
      const row = at - way * w;
      let least = far[at] as number;
      if (x - way >= 0 && x - way < w) least = Math.min(least, (far[at - way] as number) + 1);
      if (row >= 0 && row < far.length) {
        least = Math.min(least, (far[row] as number) + 1);
        if (x > 0) least = Math.min(least, (far[row - 1] as number) + 1.4);
        if (x < w - 1) least = Math.min(least, (far[row + 1] as number) + 1.4);
      }
      far[at] = least;
    }
  return far;
}

/** Leaves what is nobody's: a table or a chair, which goes on where something held would end, and whatever stands alone. */
function leaveThings(people: Mask, person: Mask, selfie: Mask, w: number, faces: readonly Face[]): void {
  const reach = Math.max(...faces.map(({ top, bottom }) => bottom - top)) * 1.5;
  const far = farFrom(person, w);
  const doubted = Uint8Array.from(people, (value, at) => Number(value > 0.3 && (person[at] as number) < 0.4));
  for (const piece of pieces(doubted, w))
    if (piece.some((at) => (far[at] as number) > reach)) for (const at of piece) people[at] = 0;
  const noses = faces.map(
    ({ left, right, top, bottom }) => Math.floor((top + bottom) / 2) * w + Math.floor((left + right) / 2),
  );
  const left = above(people, 0.3);
  for (const piece of pieces(left, w)) {
    if (noses.some((nose) => piece.includes(nose))) continue;
    const seen = piece.reduce((sum, at) => sum + (person[at] as number) + (selfie[at] as number), 0);
    if (seen < piece.length * 1.1) for (const at of piece) people[at] = 0;
  }
}

/**
 * Nobody ends a hand's breadth above the photo's lower edge: below a shirt are trousers, which only one net doesn't take for the
 * ground. Below a chin is the wall.
 */
export function trousersIn(
  people: Mask,
  selfie: Mask,
  { width: w, height: h }: Size,
  faces: readonly Face[],
): Mask | undefined {
  const tall = Math.min(...faces.map(({ top, bottom }) => bottom - top));
  const isNearChin = (x: number, y: number) =>
    faces.some(({ left, right, top, bottom }) => {
      const far = bottom - top;
      return x > left - far / 2 && x < right + far / 2 && y < bottom + far * 1.2;
    });
  let found: Mask | undefined;
  let last = -w;
  for (let x = 0; x < w; x++) {
    let end = h - 1;
    while (end > h - tall * 0.6 && (people[end * w + x] as number) < 0.6 && (selfie[end * w + x] as number) > 0.7)
      end--;
    let above = end;
    while (above > end - tall && (people[above * w + x] as number) > 0.5) above--;
    if (above > end - tall || end === h - 1 || isNearChin(x, end)) continue;
    found ??= new Float32Array(w * h);
    // A hand may hang down before them.
    for (let column = x - last < tall ? last + 1 : x; column <= x; column++)
      for (let y = Math.max(0, end - 2); y < h; y++) found[y * w + column] = 1;
    last = x;
  }
  return found;
}

/** Where heads are, with as much hair as most have. */
function headsIn({ width: w, height: h }: Size, faces: readonly Face[]): Mask {
  const heads = new Float32Array(w * h);
  for (const { left, right, top, bottom } of faces) {
    const [x, y, tall] = [(left + right) / 2, top + (bottom - top) * 0.4, bottom - top];
    for (let at = 0; at < heads.length; at++) {
      const far = Math.hypot((at % w) - x, Math.floor(at / w) - y) / tall;
      heads[at] = Math.max(heads[at] as number, smooth(1.1, 0.8, far));
    }
  }
  return heads;
}

/** Neighbours with all that the foreground sees beside them and that is nobody's. */
function withNextTo(others: Mask, people: Mask, foreground: Mask, { width, height }: Size): Mask {
  // The soft edges of hair are only a thread.
  const left = above(soften(times(foreground, restOf(people)), width, height, 2), 0.4);
  const found = above(others, 0.5);
  const places: number[] = [];
  for (let at = 0; at < found.length; at++) if (found[at]) places.push(at);
  flood(places, found, width, (_, beside) => left[beside] === 1);
  const all = soften(new Float32Array(found), width, height, 1);
  return others.map((value, at) => Math.max(value, all[at] as number));
}

/** In how small a copy of a photo it is decided who is somebody. */
const scaleFor = ({ width, height }: Size) => Math.min(1, longest / Math.max(width, height));

/** What the nets for people see in a photo, and the frames of half neighbours. None of that needs the foreground. */
export interface Looks {
  person: Mask;
  selfie: Mask;
  /** That of both. */
  size: Size;
  frames: Recognised[][];
}

export async function lookAtPeople(photo: Photo, faces: readonly Face[]): Promise<Looks> {
  const scale = scaleFor(photo);
  const small = { width: Math.round(photo.width * scale), height: Math.round(photo.height * scale) };
  const frames = areFew(faces) ? await lookForPeople(photo, scale) : [];
  return { ...(await seenBy(photo, small, faces)), size: small, frames };
}

/**
 * Who is somebody: three nets vote, since each is wrong about other things. One takes a white shirt for a white wall, the others a
 * dark jacket for the night. What stays open is settled by what lies around it in the same colours. `person` is what the net of
 * people's parts alone sees, `missed` what the foreground must not take away again.
 */
export async function votedPeople(
  photo: Photo,
  faces: readonly Face[],
  foreground: Mask,
  { person, selfie, frames }: Looks,
): Promise<{ people: Mask; person: Mask; missed: Mask | undefined; others: Mask | undefined }> {
  const scale = scaleFor(photo);
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const placed = faces.map((face) => placedFace(face, scale));
  const front = await resizeMask(foreground, photo, small.width, small.height);
  // A drawn face is none to it.
  const isReal = placed.some((face) => isSeen(person, small, face));
  const atHead = headsIn(small, areFew(faces) ? placed : []);
  const votes = new Float32Array(front.length);
  for (let at = 0; at < votes.length; at++) {
    const [one, other] = [((person[at] as number) - ground) / (somebody - ground), selfie[at] as number];
    const [frontal, own] = [oddsOf(front[at] as number), oddsOf(other)];
    // Where both nets for people agree, they are right more often than the third.
    const both = smooth(0.6, 0.9, Math.min(one, other)) - smooth(0.4, 0.1, Math.max(one, other));
    // From close by, the net of people's parts knows dark hair before a dark wall, which the others don't.
    const close = atHead[at] as number;
    votes[at] = isReal
      ? (0.36 - 0.2 * close) * frontal + (0.36 + 0.5 * close) * oddsOf(one) + 0.28 * own + 0.8 * both
      : 0.7 * frontal + 0.3 * own;
  }
  const follow = edgesOf(small, 5, 1e-3);
  let people: Mask = votes.map((odds) => likely(odds));
  for (let round = 0; round < 3; round++) {
    const around = follow(people);
    people = votes.map((odds, at) => likely(odds + 6 * (around[at] as number) - 3));
  }
  // Nobody is half there; hair gets its soft edges later.
  people = people.map((value) => smooth(0.25, 0.75, value));
  let missed = trousersIn(people, selfie, small, placed);
  let others: Mask | undefined;
  if (isReal) {
    if (areFew(faces)) {
      const anybody = people.map((value, at) =>
        Math.max(value, smooth(0.5, 0.9, Math.max(person[at] as number, selfie[at] as number))),
      );
      others = cutOffIn(anybody, front, small, placed, frames);
    }
    if (others) {
      const left = others.map((value) => 1 - value);
      people = withoutLoose(
        people.map((value, at) => value * (left[at] as number)),
        small,
        placed,
      );
      missed = missed?.map((value, at) => value * (left[at] as number));
    }
    leaveThings(people, person, selfie, small.width, placed);
    const found = await strangeIn(small, people, placed, front, person);
    if (found && !found.isTooMuch) people = people.map((value, at) => value * (1 - (found.strange[at] as number)));
  }
  people = withoutSpecks(people, small, placed, 0.0002);
  const shoulders = isReal ? await shouldersIn(people, person, front, small, placed) : undefined;
  if (shoulders) {
    const own = others ? shoulders.map((value, at) => value * (1 - ((others as Mask)[at] as number))) : shoulders;
    people = people.map((value, at) => Math.max(value, own[at] as number));
    missed = missed?.map((value, at) => Math.max(value, own[at] as number)) ?? own;
  }
  if (others) others = withNextTo(others, people, front, small);
  const large = (mask: Mask) => resizeMask(mask, small, photo.width, photo.height);
  return {
    people: await large(people),
    person: await large(person),
    others: others && (await large(others)),
    missed: missed && (await large(soften(missed, small.width, small.height, 1))),
  };
}
