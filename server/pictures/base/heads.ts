import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from './faces.ts';
import { see, side } from './parts.ts';
import { type Area, type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { lightness, partOf as partOfMask, soften } from './planes.ts';
import { isSeen } from './seen-people.ts';

/** How far a place is from the middle of a face, also where the head is tilted: 0.5 at its edge, and how far down that is. */
export function ovalOf({ points }: Face): (x: number, y: number) => { far: number; down: number } {
  const [[x0, y0], [x1, y1], [u0, v0], [u1, v1]] = [10, 152, 234, 454].map((at) => points[at] as Point) as [
    Point,
    Point,
    Point,
    Point,
  ];
  const [cx, cy, across, down] = [(x0 + x1) / 2, (y0 + y1) / 2, u1 - u0, v1 - v0];
  const [wide, tall] = [across ** 2 + down ** 2, (x1 - x0) ** 2 + (y1 - y0) ** 2];
  return (x, y) => {
    const low = ((x - cx) * (x1 - x0) + (y - cy) * (y1 - y0)) / tall;
    return { far: Math.hypot(((x - cx) * across + (y - cy) * down) / wide, low), down: low };
  };
}

/** A part of a photo, whose edges go on beyond it. */
function partOf({ data, width: w, height: h }: Photo, { left, top, width, height }: Area): Photo {
  const out = new Uint8ClampedArray(width * height * 3);
  for (let y = top, to = 0; y < top + height; y++) {
    const row = Math.min(h - 1, Math.max(0, y)) * w;
    for (let x = left; x < left + width; x++, to += 3) {
      const from = (row + Math.min(w - 1, Math.max(0, x))) * 3;
      out[to] = data[from] as number;
      out[to + 1] = data[from + 1] as number;
      out[to + 2] = data[from + 2] as number;
    }
  }
  return { data: out, width, height };
}

/** Who is seen in a square around a head, and what of them is hair or a hat, as planes of `side` pixels. */
export interface Head {
  person: Mask;
  hair: Mask;
  skin: Mask;
}

/** A square around a head, in the photo's pixels. It may reach beyond the photo. */
function squareAround({ left, right, top, bottom }: Face): Area {
  const [tall, wide] = [bottom - top, Math.ceil((bottom - top) * 2.5)];
  const [x, y] = [(left + right) / 2 - wide / 2, top + tall * 0.4 - wide / 2];
  return { left: Math.round(x), top: Math.round(y), width: wide, height: wide };
}

/** What lies within a photo of an area with some room around it. */
function clipped({ left, top, width, height }: Area, photo: Size, room: number): Area {
  const [x, y] = [Math.max(0, left - room), Math.max(0, top - room)];
  return {
    left: x,
    top: y,
    width: Math.min(photo.width, left + width + room) - x,
    height: Math.min(photo.height, top + height + room) - y,
  };
}

/** So many heads are looked at, the largest first. */
const mostHeads = 8;

/** Looks at heads from close by, and at their mirror images: what shows in one of them only is a mistake. */
export async function lookAtHeads(photo: Photo, faces: readonly Face[]): Promise<Head[]> {
  const heads: Head[] = [];
  for (const face of faces.slice(0, mostHeads)) heads.push(await lookAtHead(photo, squareAround(face)));
  return heads;
}

async function lookAtHead(photo: Photo, area: Area): Promise<Head> {
  const shown = await resize(partOf(photo, area), side, side);
  const view = { x: side / 2, y: side / 2, width: side, height: side };
  const [one, other] = [await see(shown, view), await see(shown, { ...view, width: -side })];
  const [person, hair, skin] = [0, 0, 0].map(() => new Float32Array(side * side)) as [Mask, Mask, Mask];
  for (const [index, { kinds, person: seen }] of [one, other].entries())
    for (let at = 0; at < side * side; at++) {
      const from = index ? at + side - 1 - 2 * (at % side) : at;
      const half = (seen[from] as number) / 2;
      person[at] = (person[at] as number) + half;
      hair[at] = (hair[at] as number) + half * ((kinds[0][from] as number) + (kinds[2][from] as number));
      skin[at] = (skin[at] as number) + half * (kinds[1][from] as number);
    }
  return { person, hair, skin };
}

/** Whether a head has so few pixels that the model sees all of them. Only larger ones show single hairs, which it doesn't know. */
export const isSmall = ({ top, bottom }: Face) => smooth(200, 120, bottom - top);

/** How far from the middle of a face its crown is, as `ovalOf` tells it. */
const crown = 0.82;

/**
 * A crown may hang on the photo's upper edge by a stem, such as a dark beam, which stands on the hair elsewhere: there it ends as heads
 * do. Of a hat the foreground is sure.
 */
function cutStem(outline: Mask, foreground: Mask, width: number, face: Face): void {
  const { left, right, top, bottom } = face;
  const tall = bottom - top;
  const [from, to] = [Math.max(0, Math.round(left - tall / 2)), Math.min(width, Math.round(right + tall / 2))];
  const acrossAt = (y: number) => {
    let [across, sure] = [0, 0];
    for (let at = y * width + from; at < y * width + to; at++) {
      across += outline[at] as number;
      sure += Math.min(outline[at] as number, foreground[at] as number);
    }
    return { across, sure };
  };
  const stem = acrossAt(0).across;
  if (!stem || stem > tall * 0.6) return;
  let [end, all, sure] = [0, 0, 0];
  for (let row = acrossAt(0); row.across < stem * 1.6; row = acrossAt(++end)) {
    if (end > top) return;
    all += row.across;
    sure += row.sure;
  }
  if (end > tall * 0.06 && sure > all * 0.85) return;
  const placeIn = ovalOf(face);
  const height = outline.length / width;
  const below = outline.map((cover, at) =>
    at < top * width
      ? cover * smooth(crown + 0.015, crown - 0.015, placeIn(at % width, Math.floor(at / width)).far)
      : cover,
  );
  // Where the stem stood, corners are left.
  const round = soften(below, width, height, tall / 14);
  for (let y = 0; y < top; y++)
    for (let x = from; x < to; x++) outline[y * width + x] = smooth(0.42, 0.58, round[y * width + x] as number);
}

/**
 * An outline with all of people's hair, and without the wall around small heads. From close by, and enlarged where it is small, the
 * model of people's parts tells dark hair from a dark wall or leaves, which no other does.
 */
export async function withHeads(
  photo: Photo,
  outline: Mask,
  foreground: Mask,
  faces: readonly Face[],
  heads: readonly (Head | undefined)[],
): Promise<Mask> {
  const { width, height } = photo;
  const whole = outline.slice();
  const around = soften(outline, width, height, Math.max(width, height) / 60);
  for (const [index, face] of faces.entries()) {
    const head = heads[index];
    if (!head) continue;
    const tall = face.bottom - face.top;
    const [x, y] = [(face.left + face.right) / 2, face.top + tall * 0.4];
    const { left, top, width: wide } = squareAround(face);
    const [person, hair, skin] = (await Promise.all(
      [head.person, head.hair, head.skin].map((mask) => resizeMask(mask, { width: side, height: side }, wide, wide)),
    )) as [Mask, Mask, Mask];
    // A drawn face is none to it.
    const box = { left: face.left - left, right: face.right - left, top: face.top - top, bottom: face.bottom - top };
    if (!isSeen(person, { width: wide, height: wide }, box)) continue;
    const placeIn = ovalOf(face);
    const small = isSmall(face);
    const thin = Math.max(1.5, tall / 40);
    const room = clipped({ left, top, width: wide, height: wide }, photo, Math.ceil(2 * thin));
    const solid = soften(partOfMask(foreground, width, room), room.width, room.height, thin);
    for (let v = Math.max(0, top); v < Math.min(height, top + wide); v++)
      for (let u = Math.max(0, left); u < Math.min(width, left + wide); u++) {
        const [at, from] = [v * width + u, (v - top) * wide + u - left];
        const within = (v - room.top) * room.width + u - room.left;
        const { far } = placeIn(u, v);
        const near = smooth(1.1, 0.85, Math.hypot((u - x) / 0.9, v - y) / tall);
        const seen = person[from] as number;
        // Farther out, skin and clothes are somebody's hands and shoulders.
        const own = Math.max(hair[from] as number, seen * smooth(0.85, 0.75, far));
        // What is light and no part of the foreground is the wall beside grey hair.
        const pale =
          smooth(110, 150, lightness(photo.data, at * 3)) *
          smooth(0.25, 0.08, solid[within] as number) *
          smooth(0.6, 0.3, skin[from] as number);
        // Where a wall is as black as hair, the form of a head has to tell.
        const least = 0.42 + 0.48 * smooth(0.65, 1, far);
        // Single hairs on large heads are too thin for it, but not what the foreground fills between locks and arms.
        const filled = Math.max(
          small * smooth(0.3, 0.1, seen),
          smooth(0.25, 0.12, seen) * smooth(0.75, 0.95, solid[within] as number),
        );
        // Without their heads, those who stand behind aren't seen either.
        const wall = near * filled * smooth(0.98, 0.85, around[at] as number);
        // A hand on a shoulder, of which the foreground isn't sure.
        const hand =
          smooth(0.4, 0.7, skin[from] as number) *
          smooth(0.1, 0.25, foreground[at] as number) *
          smooth(1.25, 1.15, Math.max(Math.abs(u - x), Math.abs(v - y)) / tall);
        whole[at] = Math.max(
          (whole[at] as number) * (1 - wall),
          smooth(least - 0.15, least + 0.15, own) * near * (1 - pale),
          hand,
        );
      }
    cutStem(whole, foreground, width, face);
  }
  return whole;
}
