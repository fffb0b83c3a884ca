import { clamp, smooth } from '../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { pieces } from '../base/planes.ts';
import { nearest, type Seen, seen, shown, typical, typicalAndRare } from '../base/seen.ts';
import { freshen } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { inFlatColours } from './flat-colours.ts';
import type { Ink } from './inks.ts';
import { blurred, lightOf } from './lines.ts';
import { inOwnTone } from './own-tone.ts';
import { coloursOf, order, portraits } from './pixel-faces.ts';
import { lifted } from './skin.ts';
import { headsOf, unitOf } from './study.ts';

/** So many pixels wide a face is a figure's, and still somebody's: alone, and in a group, where bodies are seen as well. */
const [faceCells, smallFaceCells] = [60, 42];

/** How many of a picture's pixels a drawn one is wide. The smallest face decides: everybody in a group has to be recognised. */
export function cellFor(people: People, coarse = 1): number {
  const heads = headsOf(people);
  const least = Math.min(...heads.map(({ left, right }) => right - left));
  const unit = unitOf(people.photo);
  return Math.max(
    1,
    Math.round(clamp((least / (heads.length > 1 ? smallFaceCells : faceCells)) * coarse, 2 * unit, 8 * unit)),
  );
}

const sheetOf = ({ width, height }: Photo, cell: number) =>
  [Math.ceil(width / cell), Math.ceil(height / cell)] as const;

/** Whole cells, also at the right and lower edge. */
const smallSheet = (photo: Photo, cell: number) => resize(photo, ...sheetOf(photo, cell));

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

/** What is around people, in large pixels and as many colours as an old game had. */
export async function pixelWorld(photo: Photo, cell: number): Promise<Photo> {
  const small = await smallSheet(freshen(photo, 0.6, 1.3), cell);
  return inColours(small, typical(coloursOf(small), 24), 0.035);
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
      return value + 255 * off * (0.4 - 0.4 * plain * smooth(0.12, 0.04, Math.abs(off)));
    }),
  };
}

/** Figures in a game are clear: nobody comes from a dark room. */
const leastLight = 0.14;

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
  /** The photo is an old print in one tone, skin too. */
  isPrint?: boolean;
}

/** People in a world of pixels that are as large as theirs. */
export async function pixelPeople(
  people: People,
  world: Photo,
  cell: number,
  { finer, isAway = false, isPrint = false }: Manner,
): Promise<Photo> {
  const { width, height } = people.photo;
  const { photo: clear, skin, hair, features, lips } = await inFlatColours(people);
  const photo = isAway ? freshen(lifted(clear, people, leastLight), 0, 1.15) : clear;
  const [w, h] = sheetOf(photo, cell);
  const heads = skin.map((value, at) => Math.max(value, hair[at] as number));
  const [sheet, soft, skins, bare, fine, red] = await Promise.all([
    smallSheet(photo, cell),
    resizeMask(people.mask, photo, w, h),
    resizeMask(skin, photo, w, h),
    resizeMask(heads, photo, w, h),
    resizeMask(features, photo, w, h),
    resizeMask(lips, photo, w, h),
  ]);
  const small = crisp(sheet, skins, fine);
  const cover = coverOf(soft, w);
  const isCloth = (at: number) => cover[at] === 1 && (bare[at] as number) <= 0.3;
  const clothes = inColours(small, typicalAndRare(coloursOf(small, isCloth), 18), 0.02);
  const shown = isAway ? drawEdge(clothes, cover) : cover;
  const faces = portraits(small, cell, people.faces, { skin: skins, bare, features: fine, lips: red, isPrint });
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
