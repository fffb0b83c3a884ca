import { smooth } from '../../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { followEdges, pieces, soften } from '../../base/planes.ts';
import { apart, type Seen } from '../../base/seen.ts';
import { Refusal } from '../../refusal.ts';
import { type Colours, coloursOf } from '../colours.ts';
import type { Body } from './body.ts';
import { scarfIn } from './scarf.ts';

const longest = 320;
/** Pixels that a face has at least, so that the body below it isn't too small to tell its clothes apart. */
const smallestFace = 26;

type Place = [x: number, y: number];

/** How much smaller a photo is looked at. */
export const scaleFor = (photo: Photo, body: Body) =>
  Math.min(
    1,
    Math.max(
      longest / Math.max(photo.width, photo.height),
      (smallestFace / body.tall) * (body.photo.width / photo.width),
    ),
  );

const colourAt = ({ light, red, yellow }: Colours, at: number): Seen => [
  light[at] as number,
  red[at] as number,
  yellow[at] as number,
];

/** The colour in the middle of all, in each of its parts. */
function middleOf({ light, red, yellow }: Colours, places: readonly number[]): Seen {
  return [light, red, yellow].map((plane) => {
    const sorted = Float32Array.from(places, (at) => plane[at] as number).sort();
    return sorted[sorted.length >> 1] ?? 0;
  }) as Seen;
}

/** How different two colours of cloth look. In the sun a shirt is paler, in the shade duller, but its hue stays. */
function unlike(own: Seen, other: Seen, byLight: number): number {
  const [rich, otherRich] = [Math.hypot(own[1], own[2]), Math.hypot(other[1], other[2])];
  const isSameHue = own[1] * other[1] + own[2] * other[2] > 0.92 * rich * otherRich;
  return isSameHue && Math.min(rich, otherRich) > 0.05
    ? Math.abs(own[0] - other[0]) * byLight
    : apart(own, other, byLight);
}

/** What is worn in another colour than a plain garment, and that colour. Of a garment in many colours none is its own. */
function otherColours(colours: Colours, worn: Uint8Array, w: number, top: number) {
  const places = [...worn.keys()].filter((at) => worn[at]);
  const low = places.filter((at) => Math.floor(at / w) > top);
  // Of a portrait that ends below the collar the lower half has to do.
  const trunk = low.length < places.length * 0.2 ? places.slice(places.length >> 1) : low;
  const middle = middleOf(colours, trunk);
  const isOther = worn.map((value, at) => (value && unlike(colourAt(colours, at), middle, 0.4) > 0.14 ? 1 : 0));
  if (isOther.reduce((sum, value) => sum + value, 0) > places.length * 0.42) return undefined;
  const isMain = (at: number) => apart(colourAt(colours, at), middle, 0.25) < 0.07;
  const main = trunk.filter((at) => !isOther[at]);
  if (main.filter(isMain).length < main.length * 0.6) return undefined;
  return { found: pieces(isOther, w), middle };
}

/**
 * Whether a garment has sleeves in the colour of its collar, as sports shirts do: beyond them there is nothing else of it. A shirt
 * below a jacket is also seen in front.
 */
function hasSleevesLike(
  colours: Colours,
  worn: Uint8Array,
  others: readonly number[],
  collars: readonly Seen[],
  w: number,
  [chinX, chinY]: Place,
  tall: number,
): boolean {
  const isOther = new Set(others);
  const alike = new Set(
    others.filter((at) => collars.some((collar) => unlike(colourAt(colours, at), collar, 0.3) < 0.08)),
  );
  const isFront = (at: number) =>
    Math.abs((at % w) - chinX) < tall * 0.25 && at / w > chinY + tall * 0.65 && at / w < chinY + tall * 1.2;
  if ([...alike].filter(isFront).length > tall * tall * 0.04) return false;
  let sleeves = 0;
  for (let y = Math.floor(chinY + tall * 0.5); y < chinY + tall * 1.8; y++)
    for (const way of [-1, 1]) {
      let wide = 0;
      for (let x = Math.round(chinX + way * tall * 0.3); x >= 0 && x < w; x += way) {
        const at = y * w + x;
        if (alike.has(at)) wide++;
        else if (worn[at] && !isOther.has(at)) wide = 0;
      }
      if (wide > tall * 0.05) sleeves++;
    }
  return sleeves > tall * 0.25;
}

/**
 * What isn't part of a plain garment: scarves, collars and straps, which begin at the neck, a shirt below a jacket, and what is
 * before it or beside it, such as a neighbour's sleeve. Sleeves in the colour of the collar are, and what a print shows.
 */
function notOfIt(colours: Colours, worn: Uint8Array, w: number, [chinX, chinY]: Place, tall: number) {
  const [atNeck, things]: [number[], number[]] = [[], []];
  const other = otherColours(colours, worn, w, chinY + tall * 0.9);
  if (!other) return { atNeck, things };
  const { found, middle } = other;
  const isNear = (at: number) => Math.hypot((at % w) - chinX, Math.floor(at / w) - chinY) < tall * 0.45;
  // A shirt goes on below its collar, on both sides of a tie.
  const collars = found
    .map((piece) => piece.filter(isNear))
    .filter(({ length }) => length)
    .map((piece) => middleOf(colours, piece));
  const isSewnOn = hasSleevesLike(colours, worn, found.flat(), collars, w, [chinX, chinY], tall);
  const isRim = (at: number) => at % w === 0 || at % w === w - 1 || !worn[at - 1] || !worn[at + 1] || !worn[at + w];
  for (const piece of found) {
    if (piece.length < tall * tall * 0.02 || isSewnOn) continue;
    const near = piece.filter(isNear);
    if (!near.length) {
      const own = middleOf(colours, piece);
      const isLikeCollar = collars.some((collar) => apart(own, collar, 0.4) < 0.06);
      const isInFront = piece.filter((at) => Math.abs((at % w) - chinX) < tall * 0.35).length > piece.length * 0.6;
      // A tie goes with the collar around it.
      if (isLikeCollar || isInFront) {
        if (isLikeCollar && isInFront) atNeck.push(...piece);
        continue;
      }
      const alike = piece.filter((at) => apart(colourAt(colours, at), own, 0.25) < 0.1).length;
      // A sleeve in the shade is darker, but not black. What is brighter may be the light on leather.
      const isOwn = unlike(own, middle, 0) <= 0.12 && middle[0] - own[0] <= 0.45;
      const isThing = !isOwn && piece.length > tall * tall * 0.06 && alike > piece.length * 0.75 && piece.some(isRim);
      if (isThing) things.push(...piece);
      continue;
    }
    const collar = middleOf(colours, near);
    // What reaches over a shoulder is cloth in the sun, or a sleeve if it goes on down the arm.
    const wide = piece.filter((at) => Math.abs((at % w) - chinX) > tall * 0.85);
    if (wide.length && unlike(middleOf(colours, piece), middle, 0) === 0) continue;
    if (wide.some((at) => at / w > chinY + tall)) continue;
    // Below a chin there is shade.
    if (collar[0] < middle[0] && unlike(collar, middle, 0) === 0) continue;
    // A shoulder in the sun is as light as the white collar beside it.
    for (const at of piece) {
      const own = colourAt(colours, at);
      const isCollar = Math.abs((at % w) - chinX) < tall * 0.85 && apart(own, collar, 0.4) < apart(own, middle, 0.4);
      if (isCollar || unlike(own, middle, 0) > 0.14) atNeck.push(at);
    }
  }
  return { atNeck, things };
}

/** Takes them out, and the tie between the two sides of a collar or a shirt. */
function takeOut(things: readonly number[], worn: Uint8Array, w: number, [chinX, chinY]: Place, tall: number): void {
  let last = Number.NEGATIVE_INFINITY;
  for (const at of [...things].sort((a, b) => a - b)) {
    worn[at] = 0;
    const [x, y, gap] = [at % w, Math.floor(at / w), at - last];
    const isBelow = Math.abs(x - gap / 2 - chinX) < tall * 0.6;
    if (gap <= x && isBelow && gap < tall * (y > chinY + tall * 0.7 ? 0.4 : 0.6)) {
      worn.fill(0, last, at);
      // A knot hides one side of its collar.
      const knot = Math.min(Math.floor(tall * 0.3), y - Math.ceil(chinY));
      if (gap > 1 && gap < tall * 0.3 && worn[at - (gap >> 1) - w])
        for (let up = 1; up <= knot; up++) worn.fill(0, last - up * w, at - up * w);
    }
    last = at;
  }
}

/**
 * A shirt in an open jacket of nearly the same colour: it goes down from the neck, is another shade all over, and ends at a sharp
 * line on both sides.
 */
function shirtIn(colours: Colours, worn: Uint8Array, w: number, [chinX, chinY]: Place, tall: number): number[] {
  const within = (near: number, far: number, from: number, to: number) =>
    [...worn.keys()].filter((at) => {
      const [off, down] = [Math.abs((at % w) - chinX) / tall, (Math.floor(at / w) - chinY) / tall];
      return worn[at] && off >= near && off <= far && down > from && down < to;
    });
  const [front, sides] = [within(0, 0.2, 0.45, 1.1), within(0.65, 1.6, 0.4, 1.8)];
  if (front.length < tall * tall * 0.1 || sides.length < tall * tall * 0.2) return [];
  const [shirt, jacket] = [middleOf(colours, front), middleOf(colours, sides)];
  const isShirt = (at: number) =>
    apart(colourAt(colours, at), shirt, 1) < 0.65 * apart(colourAt(colours, at), jacket, 1);
  if (apart(shirt, jacket, 1) < 0.12 || front.filter(isShirt).length < front.length * 0.6) return [];
  const alike = worn.map((value, at) => (value && Math.abs((at % w) - chinX) < tall && isShirt(at) ? 1 : 0));
  const isFront = new Set(front);
  const found = pieces(alike, w).find((piece) => piece.some((at) => isFront.has(at))) ?? [];
  // Above a shirt is a neck, a beard or a collar. What begins in the midst of cloth is a part of its print.
  const rim = found.filter((at) => !worn[at - w] && at / w < chinY + tall * 1.1).length;
  if (rim < tall * 0.08) return [];
  const own = new Set(found);
  const rows = new Map<number, [left: number, right: number]>();
  for (const at of found) {
    const [x, y] = [at % w, Math.floor(at / w)];
    const [left, right] = rows.get(y) ?? [x, x];
    rows.set(y, [Math.min(left, x), Math.max(right, x)]);
  }
  const isSharp = (inside: number, outside: number) =>
    !own.has(outside) && apart(colourAt(colours, inside), colourAt(colours, outside), 1) > 0.1;
  const step = Math.max(3, Math.round(tall / 10));
  const ends = [...rows].flatMap(([y, [left, right]]) => {
    const [before, after] = [y * w + left - step, y * w + right + step];
    const isEnd = right - left < tall * 1.2 && isSharp(y * w + left + 1, before) && isSharp(y * w + right - 1, after);
    return isEnd ? [worn[before] === 1 && worn[after] === 1] : [];
  });
  // Hands may hold the jacket.
  const isFramed = ends.length > rows.size * 0.6 && ends.filter(Boolean).length > rows.size * 0.35;
  const height = worn.length / w;
  if (!isFramed || rows.size < Math.min(tall, (height - chinY) * 0.5)) return [];
  const end = Math.max(...rows.keys());
  if (end > height - 3) return found;
  // Below a short jacket its hem shows, and what is worn below that.
  const hem = Math.floor(end - tall * 0.65) * w;
  const rest = worn.map((value, at) =>
    Number(value === 1 && at > hem && !own.has(at) && Math.abs((at % w) - chinX) < tall),
  );
  const below = pieces(
    rest.map((value, at) => Number(value === 1 && !alike[at])),
    w,
  ).filter((piece) => piece.every((at) => at > hem + 3 * w));
  return [...found, ...[...rest.keys()].filter((at) => rest[at] && alike[at]), ...below.flat()];
}

/** A hood on somebody's head is as plain as the garment that it belongs to, and has its colour. */
function hoodIn(colours: Colours, all: readonly number[][], garment: readonly number[], tall: number): number[][] {
  const own = middleOf(colours, garment);
  const known = new Set(garment);
  const isAlike = (piece: readonly number[]) => apart(middleOf(colours, piece), own, 0.5) < 0.07;
  return all.filter((piece) => !known.has(piece[0] as number) && piece.length > tall * tall * 0.01 && isAlike(piece));
}

interface Piece {
  piece: Mask;
  /** What is surely none of it, if there is a scarf. */
  over?: Mask;
}

/** Of what is worn the one garment that hangs together, below the chin. */
export async function onePiece(photo: Photo, garment: Mask, body: Body): Promise<Piece> {
  const scale = scaleFor(photo, body);
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const small = await resize(photo, w, h);
  const toSmall = w / body.photo.width;
  const tall = body.tall * toSmall;
  const chin: Place = [((body.face.left + body.face.right) / 2) * toSmall, body.face.bottom * toSmall];
  const own = await resizeMask(garment, photo, w, h);
  const worn = new Uint8Array(own.map((value) => (value > 0.5 ? 1 : 0)));
  const calm = (plane: Mask) => soften(plane, w, h, 1.5);
  const { light, red, yellow } = coloursOf(small);
  const colours = { light: calm(light), red: calm(red), yellow: calm(yellow) };
  const scarf = scarfIn(colours, worn, w, chin, tall);
  const { atNeck, things } = notOfIt(colours, worn, w, chin, tall);
  // A neighbour's shirt and one's own are no two sides of a collar.
  takeOut([...atNeck, ...scarf], worn, w, chin, tall);
  for (const at of things) worn[at] = 0;
  for (const at of shirtIn(colours, worn, w, chin, tall)) worn[at] = 0;

  // Hair and arms may part it, but what is small and lies apart is something else.
  const all = pieces(worn, w);
  const isBelow = (at: number) => Math.floor(at / w) > chin[1];
  // In a group, what lies above a head is the sleeve of somebody behind, who gets it back later.
  const isSleeve = (piece: readonly number[]) => body.others !== undefined && piece.length > tall * tall * 0.1;
  const found = all.filter((piece) => piece.some(isBelow) || isSleeve(piece));
  if (!body.others) found.push(...hoodIn(colours, all, found.flat(), tall));
  const largest = Math.max(0, ...found.map(({ length }) => length));
  // A dark fold of a scarf may look like the pullover.
  const isFold = (piece: readonly number[]) =>
    atNeck.length + scarf.length + things.length > tall * tall * 0.1 &&
    piece.length < largest * 0.2 &&
    piece.every((at) => Math.hypot((at % w) - chin[0], Math.floor(at / w) - chin[1]) < tall * 0.9);
  const kept = new Float32Array(w * h);
  // Beyond a hand held out are others whom nobody told apart.
  const isReached = (at: number) => Math.abs((at % w) - chin[0]) < tall * 3.5;
  for (const piece of found)
    if (piece.length > largest * 0.01 && !isFold(piece) && (!body.others || piece.some(isReached)))
      for (const at of piece) kept[at] = 1;
  // Of whom a group hides hardly more than a shoulder is seen.
  if (kept.filter((value) => value > 0).length < tall * tall * 0.08 && !body.others)
    throw new Refusal('Choose a photo that shows clothes.');
  // Only what was left out has an edge of its own: at all others the garment ends where it did.
  const isOut = own.map((value, at) => (value > 0.5 && !kept[at] ? 1 : 0));
  const thick = soften(isOut, w, h, 2).map((value) => (value > 0.75 ? 1 : 0));
  const [out, inside] = [soften(thick, w, h, 4), soften(kept, w, h, 2)];
  const share = kept.map((value, at) =>
    value || (out[at] as number) < 0.02 ? 1 : smooth(0.3, 0.6, inside[at] as number),
  );
  const middle = await resize(photo, Math.min(photo.width, w * 2.5), Math.min(photo.height, h * 2.5));
  const large = await resizeMask(share, small, middle.width, middle.height);
  const fine = await resizeMask(followEdges(middle, large, 4, 1e-3), middle, photo.width, photo.height);
  const piece = garment.map((value, at) => value * smooth(0.3, 0.7, fine[at] as number));
  return scarf.length ? { piece, over: garment.map((value, at) => value - (piece[at] as number)) } : { piece };
}
