import type { Size } from '../../art/kit/picture.ts';
import { type Face, type Point, placedFace } from '../base/faces.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { withoutFingers } from './fingers.ts';
import { likeTheFace } from './hands.ts';

/** Pixels of the longer side in which neighbours are told apart: threads and checks of their clothes are gone. */
const longest = 130;

/** How far above the chin something is, and how far beside it, in heights of the face. A tilted head has a tilted body. */
function placeBy({ points, top, bottom }: Face) {
  const [[fx, fy], [cx, cy]] = [points[10], points[152]] as [Point, Point];
  const long = Math.hypot(fx - cx, fy - cy) * (bottom - top);
  return (x: number, y: number) => ({
    above: ((x - cx) * (fx - cx) + (y - cy) * (fy - cy)) / long,
    aside: Math.abs((x - cx) * (fy - cy) - (y - cy) * (fx - cx)) / long,
  });
}

/** What colour something has, however much light falls on it. */
function tintOf({ data }: Photo, places: readonly number[]): number[] {
  const sum = [10, 10, 10].map((least, part) =>
    places.reduce((all, at) => all + (data[at * 3 + part] as number), least * places.length),
  );
  const all = sum.reduce((one, other) => one + other, 1e-6);
  return sum.map((value) => value / all);
}

const apart = (a: readonly number[], b: readonly number[]) =>
  a.reduce((sum, value, part) => sum + Math.abs(value - (b[part] as number)), 0);

/** A neighbour's clothes: they come in from the side, higher than one's own shoulders, in another colour. */
export function strangeCloth(photo: Photo, clothes: Mask, face: Face): number[] {
  const { width } = photo;
  const placeOf = placeBy(face);
  const [chest, beside, cloth]: [number[], number[], number[]] = [[], [], []];
  for (let at = 0; at < clothes.length; at++) {
    if ((clothes[at] as number) < 0.5) continue;
    cloth.push(at);
    const x = at % width;
    const { above, aside } = placeOf(x, Math.floor(at / width));
    if (above < -0.08 && aside < 0.3) chest.push(at);
    const isFar = aside > 0.62 || Math.min(x, width - 1 - x) < width * 0.03;
    if (above > 0.22 && above < 0.9 && isFar) beside.push(at);
  }
  const [own, strange] = [tintOf(photo, chest), tintOf(photo, beside)];
  // Who leans forward has shoulders that high, but two of them.
  const right = beside.filter((at) => at % width > width / 2).length / beside.length;
  if (chest.length < 20 || beside.length < 8 || Math.abs(right - 0.5) < 0.35 || apart(own, strange) < 0.2) return [];
  const alike = new Uint8Array(clothes.length);
  for (const at of cloth) {
    const tint = tintOf(photo, [at]);
    alike[at] = Number(apart(tint, strange) < apart(tint, own));
  }
  return pieces(alike, width)
    .filter((piece) => beside.some((at) => piece.includes(at)))
    .flat();
}

/** In squares of a face's height: larger pieces beside somebody's hair are their own shoulders. */
const largestStub = 0.25;

/** Small pieces beside long hair that reach the photo's edge: stubs of a neighbour, or of a shoulder that nobody would take for one. */
function stubsBeside(mask: Mask, hair: Mask, { width }: Size, { left, right, top, bottom }: Face): number[] {
  const body = Uint8Array.from(mask, (cover, at) => Number(cover > 0.3 && (hair[at] as number) < 0.5));
  const [middle, tall] = [(left + right) / 2, bottom - top];
  const isAside = (at: number) => Math.abs((at % width) - middle) > tall * 0.4;
  return pieces(body, width)
    .filter(
      (piece) =>
        piece.length < tall * tall * largestStub &&
        piece.every(isAside) &&
        piece.some((at) => at % width < 2 || at % width > width - 3),
    )
    .flat();
}

/** What hangs together with a face. */
function joinedTo({ left, right, top, bottom }: Face, mask: Mask, { width, height }: Photo): Mask {
  const solid = Uint8Array.from(mask, (cover) => Number(cover > 0.5));
  const nose = Math.round((top + bottom) / 2) * width + Math.round((left + right) / 2);
  const own = new Float32Array(mask.length);
  for (const at of pieces(solid, width).find((piece) => piece.includes(nose)) ?? []) own[at] = 1;
  const near = soften(own, width, height, 3);
  return mask.map((cover, at) => cover * Math.min(1, 6 * (near[at] as number)));
}

/** Of a selfie's height, what may be left out below. */
const mostBelow = 0.14;

/** Where a selfie has to end, in heights, so that no fingers below the face come up from its edge. */
export function endAbove(skin: Mask, { width, height }: Size, { bottom }: Face): number {
  const isBare = (x: number, y: number) => (skin[Math.min(y, height - 1) * width + x] as number) > 0.5;
  for (let y = Math.ceil(Math.max(bottom + 1, height * (1 - mostBelow))); y < height; y++)
    for (let x = 0, from = 0; x <= width; x++) {
      if (x < width && isBare(x, y) && !isBare(x, y - 1)) continue;
      // Skin that begins here, and goes on below.
      const isTip = x - from > 2 && !(x < width && isBare(x, y)) && isBare((from + x) >> 1, y + 3);
      if (isTip && !(from > 0 && isBare(from - 1, y))) return y / height;
      from = x + 1;
    }
  return 1;
}

/** Somebody without what a selfie shows of others: a shoulder beside the cheek, an ear, a hand. */
export async function withoutOthers(people: People): Promise<People> {
  const { faces } = people;
  const [face] = faces as [Face];
  const { clothes, hats, skin, hair } = await partsOf(people.photo, people.mask, faces);
  const { photo, mask } = await withoutFingers(people, skin);
  const worn = clothes.map((value, at) => value - (hats[at] as number));
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const cloth = await resizeMask(worn, photo, small.width, small.height);
  const [cover, locks] = [
    await resizeMask(mask, photo, small.width, small.height),
    await resizeMask(hair, photo, small.width, small.height),
  ];
  const near = placedFace(face, scale);
  const strange = new Float32Array(cloth.length);
  for (const at of [...strangeCloth(small, cloth, near), ...stubsBeside(cover, locks, small, near)]) strange[at] = 1;
  const gone = await resizeMask(soften(strange, small.width, small.height, 1), small, photo.width, photo.height);
  const left = mask.map((cover, at) => cover * (1 - Math.min(1, 2.5 * (gone[at] as number))));
  const bare = await resizeMask(skin, photo, small.width, small.height);
  const end = Math.floor(photo.height * endAbove(bare, small, near));
  const own = joinedTo(face, left, photo).subarray(0, end * photo.width);
  const even = await likeTheFace({ photo, mask, faces }, skin, face);
  const ended = { ...photo, height: end, data: even.data.subarray(0, own.length * 3) };
  return { photo: ended, mask: own, faces: [face] };
}
