import type { Face } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import type { Parts } from '../base/parts.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { grow, strokeWidth } from '../base/planes.ts';
import { type Seen, seen, typical } from '../base/seen.ts';
import type { Box } from '../base/things.ts';
import { Refusal } from '../refusal.ts';

/** Of more of a photo nobody knows what was behind. */
export const mostTaken = 0.36;
/** Where all the rest is a wall, an empty one isn't worth keeping. */
export const mostOfWall = 0.22;

const total = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);
const shared = (mask: Mask, other: Mask) => mask.reduce((sum, value, at) => sum + value * (other[at] as number), 0);

/** For whoever has painted over a part of somebody. All of them is only advised where that is sure to be possible. */
export const onlyPart = (people: Mask) =>
  new Refusal(
    total(people) > people.length * mostOfWall
      ? 'Only small spots can be taken off people. Paint over something beside them.'
      : 'This belongs to somebody. Paint over the whole person instead.',
  );

/** From between the eyes down to the nostrils. */
const nose = [168, 129, 2, 358];

/** How large something on a face may be, and elsewhere on somebody, in heights of the face. */
const [onFace, onBody] = [0.2, 0.85];

/** Whether most of an area has one colour, in whatever light. */
function isPlain({ data }: Photo, area: Mask): boolean {
  const colours = [...area.keys()].filter((at) => (area[at] as number) > 0.5).map((at) => seen(data, at * 3));
  const [usual] = typical(colours, 1);
  if (!usual) return false;
  const isAlike = (colour: Seen) =>
    Math.hypot((colour[0] - usual[0]) * 0.35, colour[1] - usual[1], colour[2] - usual[2]) < 0.07;
  return colours.filter(isAlike).length > colours.length * 0.72;
}

/**
 * Whether a hole in somebody is only that of a spot, a stain or a badge: small, with the same skin or cloth all around it. Whatever
 * is larger, or lies in hair, on eyes, nose or mouth, or at somebody's edge, would leave them with a part missing.
 */
export async function isSpot(
  hole: Mask,
  people: Mask,
  parts: Pick<Parts, 'hair'>,
  faces: readonly Face[],
  photo: Photo,
): Promise<boolean> {
  const { width: w, height: h } = photo;
  const around = grow(hole, w, h, Math.max(w, h) / 120).map((value, at) => value * (1 - (hole[at] as number)));
  const all = total(around);
  if (shared(around, people) < all * 0.9 || shared(around, parts.hair) > all * 0.04) return false;
  if (!isPlain(photo, around)) return false;
  if (shared(hole, parts.hair) > total(hole) * 0.3) return false;
  const tall = faces[0] ? faces[0].bottom - faces[0].top : Math.sqrt(total(people)) / 2.5;
  const wide = strokeWidth(hole, w);
  if (wide > tall * onBody) return false;
  for (const face of faces) {
    const areaOf = (ring: readonly number[]) => drawnMask(`<polygon points="${polygon(face, ring)}"/>`, photo);
    const oval = await areaOf(rings.oval);
    const onIt = shared(hole, oval);
    if (onIt < 1) continue;
    if (onIt > total(hole) * 0.2 && wide > (face.bottom - face.top) * onFace) return false;
    for (const ring of [...rings.eyes, ...rings.brows, rings.lips, nose]) {
      const feature = await areaOf(ring);
      if (shared(hole, feature) > total(feature) * 0.04) return false;
    }
  }
  return true;
}

/** The share of somebody that a foot is: whoever stays keeps it. */
const foot = 0.018;

/** Whether a face is neither left alone nor gone. */
function isHalf(hole: Mask, { left, top, right, bottom }: Box, width: number): boolean {
  let [gone, all] = [0, 0];
  for (let y = Math.max(0, Math.floor(top)); y < bottom && (y + 1) * width <= hole.length; y++)
    for (let x = Math.max(0, Math.floor(left)); x < Math.min(width, right); x++, all++)
      gone += hole[y * width + x] as number;
  return gone > all * 0.12 && gone < all * 0.85;
}

/** About where the body is to which a face belongs. */
const bodyBelow = ({ left, top, right, bottom }: Box): Box => {
  const [room, tall] = [(right - left) * 0.6, bottom - top];
  return { left: left - room, right: right + room, top: top - tall * 0.4, bottom: bottom + tall * 7 };
};

const isWithin = (face: Box, body: Box): boolean => {
  const [x, y] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
  return x > body.left && x < body.right && y > body.top && y < body.bottom;
};

/** Refuses to leave anybody with a part missing. `bodies`: the frames of all people; they lie over each other. */
export function keepWhole(
  hole: Mask,
  people: Mask,
  { bodies, faces }: { bodies: readonly Box[]; faces: readonly Box[] },
  { width, height }: Photo,
): void {
  const apart = new Refusal('Choose a photo where people stand apart.');
  if (faces.some((face) => isHalf(hole, face, width))) throw faces.length > 1 ? apart : onlyPart(people);
  const isGone = new Uint8Array(hole.length);
  const staying: number[][] = [];
  const unseen = faces.filter((face) => !bodies.some((body) => isWithin(face, body))).map(bodyBelow);
  const everybody = [...bodies, ...unseen];
  for (const { left, top, right, bottom } of everybody) {
    const places: number[] = [];
    let gone = 0;
    for (let y = Math.max(0, Math.floor(top)); y < Math.min(height, bottom); y++)
      for (let x = Math.max(0, Math.floor(left)); x < Math.min(width, right); x++) {
        const at = y * width + x;
        if ((people[at] as number) < 0.5) continue;
        places.push(at);
        if ((hole[at] as number) > 0.5) gone++;
      }
    if (gone > places.length * 0.5) for (const at of places) isGone[at] = 1;
    else staying.push(places);
  }
  const isTorn = staying.some((places) => {
    let torn = 0;
    for (const at of places) if (!isGone[at] && (hole[at] as number) > 0.5) torn++;
    return torn > places.length * foot;
  });
  if (isTorn) throw staying.length < everybody.length ? apart : onlyPart(people);
}
