import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { pieces } from '../base/planes.ts';
import { apart, nearest, type Seen, seen, shown, sorter, typical, typicalAndRare } from '../base/seen.ts';
import { freshen } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import type { Ink } from './inks.ts';
import { likenessOf } from './likeness.ts';
import { blurred, lightOf } from './lines.ts';
import { inOwnTone } from './own-tone.ts';
import { lifted } from './skin.ts';
import { headsOf, unitOf } from './study.ts';

/** So many pixels wide a face is a figure's, and still somebody's: alone, and in a group, where bodies are seen as well. */
const [faceCells, smallFaceCells] = [38, 26];

/** How many of a picture's pixels a drawn one is wide. The smallest face decides: everybody in a group has to be recognised. */
export function cellFor(people: People, coarse = 1): number {
  const heads = headsOf(people);
  const least = Math.min(...heads.map(({ left, right }) => right - left));
  const unit = unitOf(people.photo);
  return Math.round(clamp((least / (heads.length > 1 ? smallFaceCells : faceCells)) * coarse, 3.2 * unit, 8 * unit));
}

const sheetOf = ({ width, height }: Photo, cell: number) =>
  [Math.ceil(width / cell), Math.ceil(height / cell)] as const;

/** Whole cells, also at the right and lower edge. */
const smallSheet = (photo: Photo, cell: number) => resize(photo, ...sheetOf(photo, cell));

const order = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5];

/** Between two colours pixels take turns; how far, is told by `blend`. */
function inColours({ data, width, height }: Photo, models: readonly Seen[], blend: number): Photo {
  if (!models.length) return { data, width, height };
  const inks = models.map((model) => shown(model) as Ink);
  const out = new Uint8ClampedArray(data.length);
  for (let at = 0; at < width * height; at++) {
    const colour = seen(data, at * 3);
    const turn = order[(Math.floor(at / width) & 3) * 4 + ((at % width) & 3)] as number;
    colour[0] += blend * (turn / 15 - 0.5);
    out.set(inks[nearest(colour, models)] as Ink, at * 3);
  }
  return { data: out, width, height };
}

/** So many colours tell what all of them are like. */
const enough = 4000;

function coloursOf({ data }: Photo, isMeant: (at: number) => boolean = () => true): Seen[] {
  const places: number[] = [];
  for (let at = 0; at < data.length / 3; at++) if (isMeant(at)) places.push(at);
  const step = Math.ceil(places.length / enough);
  return places.filter((_, at) => at % step === 0).map((at) => seen(data, at * 3));
}

/** What is around people, in large pixels and as many colours as an old game had. */
export async function pixelWorld(photo: Photo, cell: number): Promise<Photo> {
  const small = await smallSheet(freshen(photo, 0.6, 1.3), cell);
  return inColours(small, typical(coloursOf(small), 24), 0.035);
}

/** Wider than its face, for ears and a hat's brim. */
function isIn({ left, right, top, bottom }: Face, x: number, y: number, share = 1): boolean {
  const across = (x - (left + right) / 2) / (right - left);
  const down = (y - (top + bottom) / 2) / (bottom - top);
  return (across * 1.7) ** 2 + (down * 1.6) ** 2 < share ** 2;
}

/** How many tones skin and hair have, from shade to light. */
const tones = 9;

/** One hue in even steps, as pixel artists mix it: shade is cooler, light is warmer. A pink cheek among others would be a sore. */
function rampOf(colours: readonly Seen[]): Seen[] {
  if (!colours.length) return [];
  const level = (part: number, share: number) =>
    colours.map((colour) => colour[part] as number).sort((a, b) => a - b)[
      Math.floor((colours.length - 1) * share)
    ] as number;
  const [dark, light, red, yellow] = [level(0, 0.04), level(0, 0.97), level(1, 0.5), level(2, 0.5)];
  return Array.from({ length: tones }, (_, at): Seen => {
    const tone = at / (tones - 1);
    return [dark + (light - dark) * tone, red + 0.01 * (0.5 - tone), yellow + 0.024 * (tone - 0.5)];
  });
}

/** Eyes, teeth and beards are this far from any tone of skin, and lips only so far: elsewhere that would be a red spot. */
const [unlikeSkin, unlikeLips] = [0.12, 0.05];

/** Whether a place lies between the corners of a mouth. */
function isMouth({ points }: Face, x: number, y: number): boolean {
  const [[left], [right], [, top], [, bottom]] = [61, 291, 0, 17].map((at) => points[at]) as [
    Point,
    Point,
    Point,
    Point,
  ];
  return x > left && x < right && y > top && y < bottom;
}

interface Heads {
  skin: Mask;
  /** Skin and hair. */
  bare: Mask;
  features: Mask;
}

/**
 * Faces and hair in flat tones without taking turns, which would blur eyes and glasses. Each face has a ramp of its own, and a few more
 * colours for what isn't skin; arms and hands take the one that is most like them.
 */
function portraits(fine: Photo, cell: number, faces: readonly Face[], { skin, bare, features }: Heads): Photo {
  const { width: w, height: h } = fine;
  const data = fine.data.slice();
  const paint = (models: readonly Seen[], isMeant: (at: number) => boolean) => {
    if (!models.length) return;
    const inks = models.map((model) => shown(model) as Ink);
    const nearestTo = sorter(models);
    for (let at = 0; at < w * h; at++) if (isMeant(at)) data.set(inks[nearestTo(fine.data, at * 3)] as Ink, at * 3);
  };
  const isSkin = (at: number) => (skin[at] as number) > 0.5;
  const isHair = (at: number) => !isSkin(at) && (bare[at] as number) > 0.3;
  const placeOf = (at: number) => [((at % w) + 0.5) * cell, (Math.floor(at / w) + 0.5) * cell] as const;
  const isHere = (face: Face, at: number, share = 1) => isIn(face, ...placeOf(at), share);
  const ramps = faces.map((face) => rampOf(coloursOf(fine, (at) => isSkin(at) && isHere(face, at, 0.75))));
  paint(typical(coloursOf(fine, isHair), 6 + 4 * faces.length), isHair);
  paint(ramps.length ? ramps.flat() : typical(coloursOf(fine, isSkin), 10), isSkin);
  for (const [place, face] of faces.entries()) {
    const ramp = ramps[place] as Seen[];
    const middle = ramp[tones >> 1]?.[0] ?? 0;
    const isOther = (at: number) => {
      if (!isSkin(at) || !isHere(face, at)) return false;
      const own = seen(fine.data, at * 3);
      // A shine on a forehead is skin as well.
      if ((features[at] as number) < 0.3 && own[0] > middle) return false;
      const least = isMouth(face, ...placeOf(at)) ? unlikeLips : unlikeSkin;
      return apart(own, ramp[nearest(own, ramp)] ?? own) > least;
    };
    paint(ramp, (at) => isSkin(at) && isHere(face, at));
    paint([...ramp, ...typical(coloursOf(fine, isOther), 9)], isOther);
  }
  return { ...fine, data };
}

/** What is small in a face would be lost between large pixels: light differs more from what is around it. Cheeks get calmer instead. */
function crisp({ data, width: w, height: h }: Photo, skin: Mask, features: Mask): Photo {
  const light = lightOf({ data, width: w, height: h });
  const around = blurred(light, w, h, 1.1);
  return {
    width: w,
    height: h,
    data: data.map((value, at) => {
      const place = Math.floor(at / 3);
      const plain = (skin[place] as number) * (1 - Math.min(1, 2 * (features[place] as number)));
      const off = (light[place] as number) - (around[place] as number);
      // What differs much is a beard, or the rim of glasses.
      return value + 255 * off * (0.7 - 1.3 * plain * smooth(0.12, 0.04, Math.abs(off)));
    }),
  };
}

/** Figures in a game are clear: nobody comes from a dark room. */
const leastLight = 0.24;

/** Fewer cells of somebody are a loose hair, or a speck of the old place. */
const leastCells = 12;

/** Where somebody is, without specks. */
function coverOf(soft: Mask, w: number): Uint8Array {
  const cover = Uint8Array.from(soft, (value) => Number(value > 0.5));
  for (const piece of pieces(cover, w)) if (piece.length < leastCells) for (const at of piece) cover[at] = 0;
  return cover;
}

const outline: Ink = [26, 20, 40];

/** A dark edge around people, as figures in a game have it. */
function drawEdge(cloth: Photo, cover: Uint8Array): Uint8Array {
  const { data, width: w } = cloth;
  return cover.map((own, at) => {
    if (own) return 1;
    const x = at % w;
    const isBeside = (x > 0 && cover[at - 1]) || (x < w - 1 && cover[at + 1]) || cover[at - w] || cover[at + w];
    if (isBeside) data.set(outline, at * 3);
    return isBeside ? 1 : 0;
  });
}

interface Manner {
  /** So many times as large as they come. */
  finer: number;
  /** The world isn't the one of their photo. */
  isAway?: boolean;
}

/** People in a world of pixels that are as large as theirs. */
export async function pixelPeople(
  people: People,
  world: Photo,
  cell: number,
  { finer, isAway = false }: Manner,
): Promise<Photo> {
  const { width, height } = people.photo;
  const { photo: calm, skin, hair, features } = await likenessOf(people, { range: 24, rounds: 2, planes: 0.6 });
  const photo = isAway ? freshen(lifted(calm, people, leastLight), 0, 1.15) : calm;
  const [w, h] = sheetOf(photo, cell);
  const heads = skin.map((value, at) => Math.max(value, hair[at] as number));
  const [sheet, soft, skins, bare, fine] = await Promise.all([
    smallSheet(photo, cell),
    resizeMask(people.mask, photo, w, h),
    resizeMask(skin, photo, w, h),
    resizeMask(heads, photo, w, h),
    resizeMask(features, photo, w, h),
  ]);
  const small = crisp(sheet, skins, fine);
  const cover = coverOf(soft, w);
  const isCloth = (at: number) => cover[at] === 1 && (bare[at] as number) <= 0.3;
  const clothes = inColours(small, typicalAndRare(coloursOf(small, isCloth), 28), 0.02);
  const shown = isAway ? drawEdge(clothes, cover) : cover;
  const faces = portraits(small, cell, people.faces, { skin: skins, bare, features: fine });
  const data = world.data.slice();
  for (let at = 0; at < w * h; at++) {
    if (!shown[at]) continue;
    const from = cover[at] && !isCloth(at) ? faces.data : clothes.data;
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = from[part] as number;
  }
  const picture = enlarged({ data, width: w, height: h }, width * finer, height * finer, cell * finer);
  return inOwnTone(picture, people.photo, people, cell * finer);
}

/** The same sign in twice as many pixels a side, its slanted edges in finer steps. */
export const doubled = (rows: readonly string[]): string[] =>
  rows.flatMap((row, y) => {
    const [upper, lower] = [[] as string[], [] as string[]];
    for (const [x, own] of [...row].entries()) {
      const [above, below] = [rows[y - 1]?.[x] ?? '.', rows[y + 1]?.[x] ?? '.'];
      const [left, right] = [row[x - 1] ?? '.', row[x + 1] ?? '.'];
      const isSlanted = above !== below && left !== right;
      upper.push(isSlanted && left === above ? left : own, isSlanted && right === above ? right : own);
      lower.push(isSlanted && left === below ? left : own, isSlanted && right === below ? right : own);
    }
    return [upper.join(''), lower.join('')];
  });

/** Puts signs into a picture of pixels: each letter of a row stands for an ink, a dot for none. */
export function stamp(
  { data, width, height }: Photo,
  rows: readonly string[],
  left: number,
  top: number,
  inks: Record<string, Ink>,
): void {
  for (const [row, line] of rows.entries())
    for (const [column, letter] of [...line].entries()) {
      const [colour, x, y] = [inks[letter], left + column, top + row];
      if (colour && x >= 0 && y >= 0 && x < width && y < height) data.set(colour, (y * width + x) * 3);
    }
}

/** Draws each pixel as a square, with the fine dark grid of an old screen. */
function enlarged(small: Photo, width: number, height: number, cell: number, line = Math.round(cell / 7)): Photo {
  const data = new Uint8ClampedArray(width * height * 3);
  for (let y = 0, at = 0; y < height; y++) {
    const row = Math.floor(y / cell) * small.width;
    for (let x = 0; x < width; x++, at += 3) {
      const from = (row + Math.floor(x / cell)) * 3;
      const tone = x % cell < line || y % cell < line ? 0.93 : 1;
      data[at] = (small.data[from] as number) * tone;
      data[at + 1] = (small.data[from + 1] as number) * tone;
      data[at + 2] = (small.data[from + 2] as number) * tone;
    }
  }
  return { data, width, height };
}
