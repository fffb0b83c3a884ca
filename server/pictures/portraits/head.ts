import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import type { Parts } from '../base/parts.ts';
import { ownColours } from '../base/people.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import { type Seen as Shade, seen } from '../base/seen.ts';
import { freshen, levels, wellLit } from '../base/tone.ts';
import { Refusal } from '../refusal.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { joined } from '../tools/joined.ts';
import type { UserPhoto } from '../user-photo.ts';

/** Head and neck, cut out of a selfie. */
export interface Head {
  photo: Photo;
  face: Face;
  mask: Mask;
  /** The colours of the jaw from the left to the right, which the neck goes on with. */
  jaw: readonly [left: Colour, right: Colour];
  /** The neck's sides below the chin. */
  neck: { left: number; right: number };
}
export type Colour = readonly [red: number, green: number, blue: number];

/** Pixels of a selfie's longer side; no portrait shows a head larger. */
const longest = 640;

/** A selfie whose lights are darker than this was taken at night. */
const darkest = 150;

export const headIn = (selfie: UserPhoto): Promise<Head> => selfie.find('whole-head-7', () => cutHead(selfie));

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
  const clear = wellLit(light < darkest ? freshen(own, 0.8, 1) : own, outline, [found]);
  const mask = headOf({ outline, parts, face: found, neck, oval, size: own });
  const jaw = jawOf(clear, found, parts.skin);
  const photo = withoutRim(ownColours(clear, outline), found, parts.hair, oval, jaw);
  return { photo, face: found, mask, jaw, neck };
}

/** Light from behind draws a white line along a jaw. Above another neck it looks like a rim of the old background. */
function withoutRim(photo: Photo, { points, top, bottom }: Face, hair: Mask, oval: Mask, jaw: Head['jaw']): Photo {
  const { width: w, height: h } = photo;
  const [tall, [middle], [, mouth]] = [bottom - top, points[152] as Point, points[13] as Point];
  const inside = soften(oval, w, h, tall / 9);
  // Cheeks in the sun are light too.
  const own = [50, 280, 205, 425, 187, 411].map((place) => {
    const [x, y] = points[place] as Point;
    return photo.data.subarray((clamp(Math.round(y), 0, h - 1) * w + clamp(Math.round(x), 0, w - 1)) * 3);
  });
  const light = Math.max(...[...jaw, ...own].map(([, , blue]) => blue as number));
  const cold = Math.max(...[...jaw, ...own].map(([red, , blue]) => (blue as number) / ((red as number) + 1)));
  const white = hair.map((value, at) => {
    const [red, blue] = [photo.data[at * 3] as number, photo.data[at * 3 + 2] as number];
    const isLow = smooth(mouth - tall * 0.2, mouth, at / w);
    const isWhite = smooth(1.2, 1.45, blue / (red + 1) / cold) * smooth(1.1, 1.4, blue / light);
    return isLow * isWhite * smooth(0.95, 0.8, inside[at] as number) * (1 - value);
  });
  const rim = soften(grow(white, w, h, tall / 50), w, h, tall / 50);
  const data = photo.data.map((value, place) => {
    const at = Math.floor(place / 3);
    const skin = jaw[at % w < middle ? 0 : 1][place % 3] as number;
    return value + (skin * 0.9 - value) * (rim[at] as number);
  });
  return { ...photo, data };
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
    const isBeside = smooth(0.42 * wide, 0.36 * wide, Math.max(left - x, x - right));
    // The neck is drawn: a piece of the photo's own would hang below the chin like a flap.
    const ofSkin = (parts.skin[at] as number) * Math.max(isBeside * above(0.3, 0.2), smooth(0.3, 0.45, near));
    // The outlines of drawn ears and chins are no skin.
    const ofLines =
      (1 - collar) *
      (1 - (parts.clothes[at] as number)) *
      Math.max(isBeside * above(0.38, 0.32), smooth(0.14, 0.3, near));
    const ofHair =
      (1 - collar) * smooth(0.35, 0.65, hair[at] as number) * Math.max(above(0.4, 0.3), isLong[x < middle ? 0 : 1]);
    const inside = smooth(h, h - tall * (0.08 + 0.14 * isInNeck), y);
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

/** The neck's sides. Where hair or a collar hides them, it is as wide as usual. */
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
  return { left: middle - edge(-1), right: middle + edge(1) };
}

/** Lit from the side, a jaw has two colours. Below a full beard the cheeks tell them. */
function jawOf({ data, width: w, height: h }: Photo, { points }: Face, skin: Mask): Head['jaw'] {
  const colourAt = (corners: readonly number[], least: number): Colour | undefined => {
    const [xs, ys] = [corners.map((at) => (points[at] as Point)[0]), corners.map((at) => (points[at] as Point)[1])];
    const places: number[] = [];
    for (let y = Math.max(0, Math.round(Math.min(...ys))); y < Math.min(h, Math.max(...ys)); y++)
      for (let x = Math.max(0, Math.round(Math.min(...xs))); x < Math.min(w, Math.max(...xs)); x++)
        if ((skin[y * w + x] as number) >= least) places.push((y * w + x) * 3);
    const middle = (part: number) =>
      places.map((at) => data[at + part] as number).sort((a, b) => a - b)[places.length >> 1] as number;
    return places.length > 20 ? [middle(0), middle(1), middle(2)] : undefined;
  };
  const left = colourAt([205, 214, 136], 0.9) ?? colourAt([50, 205], 0);
  const right = colourAt([425, 434, 365], 0.9) ?? colourAt([280, 425], 0);
  const known = left ?? right;
  if (!known) throw new Refusal('There is no face in the selfie.');
  return [known, right ?? known];
}
