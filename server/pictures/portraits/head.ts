import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import type { Parts } from '../base/parts.ts';
import { ownColours } from '../base/people.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import { type Seen as Shade, seen } from '../base/seen.ts';
import { freshen, levels } from '../base/tone.ts';
import { Refusal } from '../order.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { joined } from '../tools/joined.ts';
import type { UserPhoto } from '../user-photo.ts';
import { withCrown } from './crown.ts';

/** Head and neck, cut out of a selfie. What the selfie has cut off of the hair above goes on. */
export interface Head {
  photo: Photo;
  face: Face;
  mask: Mask;
  /** The colours of cheeks and neck. */
  skin: { face: Colour; neck: Colour };
  /** The neck's sides below the chin. */
  neck: { left: number; right: number };
  cut: ReturnType<typeof cutAt>;
  /** The selfie ends on the forehead: nobody knows what hair is above. */
  isBare: boolean;
}
export type Colour = readonly [red: number, green: number, blue: number];

/** Pixels of a selfie's longer side; no portrait shows a head larger. */
const longest = 640;

/** A selfie whose lights are darker than this was taken at night. */
const darkest = 150;

export const headIn = (selfie: UserPhoto): Promise<Head> => selfie.find('whole-head-5', () => cutHead(selfie));

async function cutHead(selfie: UserPhoto): Promise<Head> {
  const [own, outline, [found]] = [await selfie.at(longest), await selfie.people(longest), await selfie.faces(longest)];
  if (!found || !outline) throw new Refusal('There is no face in the selfie.');
  const { hair, skin, clothes, hats } = await partsOf(own, outline, [found]);
  // Who wears a hat keeps it.
  const parts = {
    hair: hair.map((value, at) => value + (hats[at] as number)),
    skin: likeFace(own, found, skin),
    clothes: clothes.map((value, at) => value - (hats[at] as number)),
  };
  const oval = await drawnMask(`<polygon points="${polygon(found, rings.oval)}"/>`, own);
  const sum = (mask: Mask) => mask.reduce((all, value) => all + value, 0);
  if (sum(oval.map((value, at) => value * (outline[at] as number))) < sum(oval) * 0.7)
    throw new Refusal('There is no face in the selfie.');
  const neck = neckOf(found, parts.skin, own);
  const [light = 255] = levels(own, [0.98]);
  const clear = light < darkest ? freshen(own, 0.8, 1) : own;
  const mask = headOf({ outline, parts, face: found, neck, oval, size: own });
  const { photo, mask: whole, added, isBare } = withCrown(ownColours(clear, outline), mask, parts.hair, found);
  const face: Face = {
    ...found,
    points: found.points.map(([x, y, z]) => [x, y + added, z]),
    top: found.top + added,
    bottom: found.bottom + added,
  };
  return {
    photo,
    face,
    mask: whole,
    skin: skinOf(clear, found, parts.skin, neck),
    neck,
    cut: cutAt(found, own),
    isBare,
  };
}

/** High collars and scarves are often taken for a neck: what is below the chin has to have the face's colour. */
function likeFace({ data, width: w }: Photo, { points, top, bottom }: Face, skin: Mask): Mask {
  const [light, red, yellow] = [50, 280, 205, 425, 101, 330]
    .map((at) => points[at] as Point)
    .map(([x, y]) => seen(data, (Math.round(y) * w + Math.round(x)) * 3))
    .sort(([a], [b]) => a - b)[3] as Shade;
  const strength = Math.hypot(red, yellow);
  const low = (bottom - (bottom - top) * 0.05) * w;
  return skin.map((value, at) => {
    if (at < low || value === 0) return value;
    const [own, a, b] = seen(data, at * 3);
    const share = Math.max(own / light, 0.01);
    const isLit = smooth(0.28, 0.42, share);
    const isWarm = strength < 0.02 ? 1 : smooth(0.3, 0.5, (a * red + b * yellow) / strength ** 2 / share);
    return value * isLit * isWarm;
  });
}

/** The side at which a selfie has cut the face itself: -1 is the left, 1 the right. */
export function cutAt({ left, right }: Face, { width }: Size): -1 | 0 | 1 {
  const isCut = (room: number) => room < (right - left) * 0.12;
  if (isCut(left) === isCut(width - right)) return 0;
  return isCut(left) ? -1 : 1;
}

interface Seen {
  outline: Mask;
  parts: Parts;
  face: Face;
  neck: ReturnType<typeof neckOf>;
  /** The face as the mesh has it. Drawn faces are wider. */
  oval: Mask;
  size: Size;
}

/** What belongs to the head. Beside the chin only neck and thick hair stay: shirts and chairs have thin edges there. */
function headOf({ outline, parts, face, neck, oval, size: { width: w, height: h } }: Seen): Mask {
  const { left, right, top, bottom } = face;
  const [tall, wide, middle] = [bottom - top, right - left, (left + right) / 2];
  const hair = soften(parts.hair, w, h, tall / 40);
  const around = soften(oval, w, h, tall / 9);
  const isLong = longHair(face, parts.hair, { width: w, height: h });
  const isBearded = beardIn(face, parts.hair, w);
  const whole = outline.map((cover, at) => {
    const [x, y] = [at % w, Math.floor(at / w)];
    const near = around[at] as number;
    const isInNeck = smooth(neck.left, neck.left + tall * 0.09, x) * smooth(neck.right, neck.right - tall * 0.09, x);
    // High collars are as dark as hair.
    const collar = isBearded ? 0 : isInNeck * smooth(bottom, bottom + tall * 0.06, y);
    /** From 1 to 0 at so many heights of the face above the chin. */
    const above = (from: number, to: number) => smooth(bottom - tall * to, bottom - tall * from, y);
    const ofNeck =
      smooth(neck.left - tall * 0.03, neck.left, x) *
      smooth(neck.right + tall * 0.03, neck.right, x) *
      smooth(neck.end, neck.end - tall * 0.2, y);
    const isBeside = smooth(0.42 * wide, 0.36 * wide, Math.max(left - x, x - right));
    const ofSkin = (parts.skin[at] as number) * Math.max(ofNeck, isBeside * above(0.3, 0.2), smooth(0.02, 0.12, near));
    // The outlines of drawn ears and chins are no skin.
    const ofLines =
      (1 - collar) *
      (1 - (parts.clothes[at] as number)) *
      Math.max(isBeside * above(0.38, 0.32), smooth(0.14, 0.3, near));
    const ofHair =
      (1 - collar) * smooth(0.35, 0.65, hair[at] as number) * Math.max(above(0.4, 0.3), isLong[x < middle ? 0 : 1]);
    const inside = smooth(0, tall * 0.05, Math.min(x, w - 1 - x)) * smooth(h, h - tall * (0.08 + 0.14 * isInNeck), y);
    return cover * Math.max(oval[at] as number, Math.max(ofSkin, ofLines, ofHair) * inside);
  });
  return solid(joinedTo(oval, whole, { width: w, height: h }, tall), outline, face, w);
}

/** Above the chin a head has no gaps: what lies between face and locks is hair too, whatever it was taken for. */
function solid(head: Mask, outline: Mask, { top, bottom }: Face, w: number): Mask {
  const whole = head.slice();
  for (let y = 0; y < Math.min(bottom, head.length / w); y++) {
    const row = head.subarray(y * w, (y + 1) * w);
    const [from, to] = [row.findIndex((value) => value > 0.5), row.findLastIndex((value) => value > 0.5)];
    const share = smooth(bottom, bottom - (bottom - top) * 0.12, y);
    for (let x = from; x < to; x++) {
      const at = y * w + x;
      whole[at] = Math.max(whole[at] as number, (outline[at] as number) * share);
    }
  }
  return whole;
}

/** Leaves out what is loose, and what hangs on by a thread: hands, collars, the heads of others. */
function joinedTo(oval: Mask, whole: Mask, { width: w, height: h }: Size, tall: number): Mask {
  const wide = grow(grow(whole, w, h, -tall / 30), w, h, tall / 32);
  const isOwn = joined(wide, (at) => (oval[at] as number) > 0.9, w);
  const own = soften(Float32Array.from(isOwn), w, h, tall / 60);
  return whole.map((value, at) => value * Math.max(oval[at] as number, smooth(0.2, 0.6, own[at] as number)));
}

/** Whether the chin has the colour of hair. */
function beardIn({ points, bottom, top }: Face, hair: Mask, w: number): boolean {
  const [[x, lip], [, low]] = [points[17] as Point, points[152] as Point];
  let [hits, all] = [0, 1];
  for (let y = Math.round(lip + (low - lip) * 0.3); y < low; y++)
    for (let at = Math.round(x - (bottom - top) * 0.12); at < x + (bottom - top) * 0.12; at++) {
      hits += hair[y * w + at] ?? 0;
      all++;
    }
  return hits > all * 0.25;
}

/** Whether hair hangs down to the chin, to the left and to the right: 1 or 0. Dark clothes may look like a little of it. */
function longHair({ left, right, top, bottom }: Face, hair: Mask, { width: w, height: h }: Size): [number, number] {
  const [tall, reach] = [bottom - top, (right - left) * 0.5];
  const isThere = (from: number) => {
    let [hits, all] = [0, 0];
    for (let y = Math.round(bottom - tall * 0.35); y < Math.min(h, bottom); y++)
      for (let x = Math.max(0, Math.round(from)); x < Math.min(w, from + reach); x++) {
        hits += hair[y * w + x] as number;
        all++;
      }
    return hits > all * 0.22 ? 1 : 0;
  };
  return [isThere(left - reach), isThere(right)];
}

/** The neck's sides and its lower end. Where hair or a collar hides them, it is as wide as usual. */
function neckOf({ points, left, right, bottom, top }: Face, skin: Mask, { width: w, height: h }: Size) {
  const tall = bottom - top;
  const middle = ((points[152] as Point)[0] + (left + right) / 2) / 2;
  const usual = (right - left) * 0.38;
  const isSkin = (x: number, y: number) => (skin[Math.round(y) * w + Math.round(x)] ?? 0) > 0.5;
  const edge = (way: 1 | -1) => {
    const ends: number[] = [];
    for (let y = bottom + tall * 0.04; y < Math.min(h, bottom + tall * 0.16); y++) {
      let x = middle;
      while (x > 0 && x < w && isSkin(x, y)) x += way;
      ends.push(Math.abs(x - middle));
    }
    return clamp(ends.sort((a, b) => a - b)[ends.length >> 1] ?? usual, usual * 0.85, usual * 1.2);
  };
  const ends = [-0.5, -0.25, 0, 0.25, 0.5].map((share) => {
    let y = bottom;
    while (y < h - 1 && isSkin(middle + share * usual, y)) y++;
    return y;
  });
  return { left: middle - edge(-1), right: middle + edge(1), end: Math.min(...ends) };
}

function skinOf(
  { data, width: w, height: h }: Photo,
  face: Face,
  skin: Mask,
  neck: ReturnType<typeof neckOf>,
): Head['skin'] {
  const places: number[] = [];
  for (let y = Math.round((face.bottom + neck.end) / 2); y < neck.end; y++)
    for (let x = Math.round(neck.left); x < neck.right; x += 2)
      if ((skin[y * w + x] as number) > 0.9) places.push(y * w + x);
  const cheeks = [50, 280, 205, 425, 101, 330].map((at) => {
    const [x, y] = face.points[at] as Point;
    return clamp(Math.round(y), 0, h - 1) * w + clamp(Math.round(x), 0, w - 1);
  });
  const middle = (from: readonly number[]) =>
    [0, 1, 2].map(
      (part) => from.map((at) => data[at * 3 + part] as number).sort((a, b) => a - b)[from.length >> 1],
    ) as unknown as Colour;
  const shown = middle(cheeks);
  if (places.length <= 60) return { face: shown, neck: shown.map((value) => value * 0.85) as unknown as Colour };
  // The chest goes on in this colour, and the shade below a chin may be redder than any neck.
  const found = middle(places);
  const red = clamp(found[0], shown[0] * 0.6, shown[0]);
  const like = (part: 1 | 2, least: number) =>
    red * clamp(found[part] / found[0], (shown[part] / shown[0]) * least, (shown[part] / shown[0]) * 1.1);
  return { face: shown, neck: [red, like(1, 0.88), like(2, 0.7)] };
}
