import { nosesOf } from './cut-off.ts';
import { withDarkHair } from './dark-hair.ts';
import type { Face } from './faces.ts';
import { withEdgesOf } from './fine-edges.ts';
import { foregroundOf } from './foreground.ts';
import { type Head, lookAtHeads } from './heads.ts';
import { withOpenHair } from './open-hair.ts';
import { type Closely, seenClosely, withOpenings } from './openings.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { above, pieces, ramp, restOf, times } from './planes.ts';
import { isSeen } from './seen-people.ts';
import { withoutHaze } from './specks.ts';
import { type Looks, lookAtPeople, votedPeople } from './voted.ts';

/** What nets see in a photo of people. Each may be found out by somebody else meanwhile. */
export interface Sight {
  foreground: () => Promise<Mask>;
  looks: () => Promise<Looks>;
  heads: () => Promise<Head[]>;
  closely: () => Promise<Closely>;
}

const sightOf = (photo: Photo, faces: readonly Face[]): Sight => {
  let found: Promise<Looks> | undefined;
  const looks = () => {
    found ??= lookAtPeople(photo, faces);
    return found;
  };
  return {
    foreground: () => foregroundOf(photo),
    looks,
    heads: () => lookAtHeads(photo, faces),
    closely: async () => lookClosely(photo, faces, await looks()),
  };
};

/** Looks at everybody from close by who is seen from afar. A drawn face is none to the net. */
export async function lookClosely(
  photo: Photo,
  faces: readonly Face[],
  { person, selfie, size }: Looks,
): Promise<Closely> {
  const [afar, anybody] = await Promise.all(
    [person, person.map((value, at) => Math.max(value, selfie[at] as number))].map((mask) =>
      resizeMask(mask, size, photo.width, photo.height),
    ),
  );
  const real = faces.filter((face) => isSeen(afar as Mask, photo, face));
  if (real.length) return seenClosely(photo, anybody as Mask, real);
  const nobody = new Float32Array(photo.width * photo.height);
  return { person: nobody, hair: nobody };
}

/**
 * People of a photo, hair included. Without a face the nets also see people in harbours and cups, so the answer is undefined then, as
 * it is where the outline holds nobody's face.
 */
export async function outlinePeople(
  photo: Photo,
  faces: Face[],
  sight = sightOf(photo, faces),
): Promise<Mask | undefined> {
  if (!faces.length) return undefined;
  const all = await sight.foreground();
  const { people, person, missed, others } = await votedPeople(photo, faces, all, await sight.looks());
  const front = others ? times(all, restOf(others)) : all;
  // Now and then a lamp passes for a face.
  const seen = faces.filter((face) => isSeen(people, photo, face));
  if (!seen.length) return undefined;
  const whole = missed ? people.map((value, at) => Math.max(value, missed[at] as number)) : people;
  let edged: Mask;
  if (isPeople(front, whole)) edged = ramp(front, 0.05, 0.9);
  else {
    const heads = await sight.heads();
    const near = seen.map((face) => heads[faces.indexOf(face)]);
    edged = await withDarkHair(photo, withEdgesOf(photo, whole, front, faces), front, seen, near);
  }
  const near = await sight.closely();
  const parted = withOpenings(photo, edged, near.person, person, front, seen);
  const open = withOpenHair(photo, parted, near, front, seen);
  return withoutHaze(withoutIslands(open, photo, seen), photo);
}

/** How much of a foreground may be in doubt, and how much of it has to be people. */
const [mostDoubt, leastAlike] = [0.085, 0.96];

/**
 * Whether the foreground is people and nothing else, and sure of nearly all of them. No outline made of several nets has edges as
 * good as its own.
 */
function isPeople(foreground: Mask, people: Mask): boolean {
  let [doubted, all, both, any] = [0, 0, 0, 0];
  for (let at = 0; at < people.length; at++) {
    const [front, own] = [foreground[at] as number, people[at] as number];
    if (front > 0.1 && front < 0.9) doubted++;
    if (front > 0.5) all++;
    if (front > 0.5 && own > 0.5) both++;
    if (front > 0.5 || own > 0.5) any++;
  }
  return doubted < all * mostDoubt && both > any * leastAlike;
}

/** Small pieces that hang together with nobody's face are a neighbour's arm, or a thing. */
function withoutIslands(mask: Mask, { width }: Photo, faces: readonly Face[]): Mask {
  const noses = nosesOf(faces, width);
  const left = mask.slice();
  const held = above(mask, 0.3);
  // In a group, a larger one may be a friend whose face is hidden.
  const most = held.reduce((sum, isIn) => sum + isIn, 0) * (faces.length < 3 ? 0.1 : 0.01);
  for (const piece of pieces(held, width))
    if (piece.length < most && !noses.some((nose) => piece.includes(nose))) for (const at of piece) left[at] = 0;
  return left;
}

/** Lays one photo over another of the same size, where the mask says so. */
export function layOver(under: Photo, over: Photo, mask: Mask): Photo {
  const data = under.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const cover = mask[at] as number;
    if (cover > 0)
      for (let part = at * 3; part < at * 3 + 3; part++)
        data[part] = (data[part] as number) * (1 - cover) + (over.data[part] as number) * cover;
  }
  return { ...under, data };
}

/**
 * Tells people who touch each other apart: for each pixel the number of the face it belongs to, or -1. From each face
 * and the chest below it, a region spreads, slowly where colours change.
 */
export async function splitPeople(photo: Photo, people: Mask, faces: Face[]): Promise<Int8Array> {
  const scale = Math.min(1, 260 / Math.max(photo.width, photo.height));
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const [{ data }, mask] = [await resize(photo, w, h), await resizeMask(people, photo, w, h)];
  const [owner, cost] = [new Int8Array(w * h).fill(-1), new Float32Array(w * h).fill(Number.POSITIVE_INFINITY)];
  // The largest face comes last: whoever is in front covers the others' chests.
  for (const [index, { left, right, top, bottom }] of [...faces.entries()].reverse()) {
    const [x0, x1, y0, y1] = [left, right, top, bottom].map((value) => value * scale) as [
      number,
      number,
      number,
      number,
    ];
    for (let y = Math.max(0, Math.floor(y0)); y < Math.min(h, y1 + (y1 - y0) * 1.3); y++)
      for (let x = Math.max(0, Math.floor(x0 + (x1 - x0) * 0.2)); x < Math.min(w, x1 - (x1 - x0) * 0.2); x++)
        [owner[y * w + x], cost[y * w + x]] = [index, 0];
  }
  const middles = faces.map(({ left, right }) => ((left + right) / 2) * scale);
  const heights = faces.map(({ top, bottom }) => (bottom - top) * scale);
  for (let sweep = 0; sweep < 12; sweep++)
    for (let turn = 0; turn < w * h; turn++) {
      const at = sweep % 2 ? w * h - 1 - turn : turn;
      if ((mask[at] as number) < 0.3) continue;
      // Beside the photo's edge is nobody, and not who stands at the other edge.
      for (const from of [at % w ? at - 1 : -1, (at + 1) % w ? at + 1 : -1, at - w, at + w]) {
        if (from < 0 || from >= w * h || (owner[from] as number) < 0) continue;
        const change =
          Math.abs((data[at * 3] as number) - (data[from * 3] as number)) +
          Math.abs((data[at * 3 + 1] as number) - (data[from * 3 + 1] as number)) +
          Math.abs((data[at * 3 + 2] as number) - (data[from * 3 + 2] as number));
        // The weave of a jacket would add up to an edge.
        let step = 0.6 + Math.max(0, change - 12);
        // Farther aside than an arm reaches, dark trousers are somebody else's.
        const whose = owner[from] as number;
        const aside = Math.abs((at % w) - (middles[whose] as number)) / (heights[whose] as number);
        if (aside > 2.5) step += 40 * (aside - 2.5);
        if ((cost[from] as number) + step < (cost[at] as number))
          [cost[at], owner[at]] = [(cost[from] as number) + step, owner[from] as number];
      }
    }
  return new Int8Array(people.length).map((_, at) => {
    const [x, y] = [
      Math.min(w - 1, Math.floor((at % photo.width) * scale)),
      Math.min(h - 1, Math.floor(Math.floor(at / photo.width) * scale)),
    ];
    return (people[at] as number) > 0.3 ? (owner[y * w + x] as number) : -1;
  });
}
