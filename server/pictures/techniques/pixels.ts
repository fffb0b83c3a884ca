import { clamp } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { nearest, type Seen, seen, shown, typical, typicalAndRare } from '../base/seen.ts';
import { freshen } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import type { Ink } from './inks.ts';
import { likenessOf } from './likeness.ts';
import { headsOf, unitOf } from './study.ts';

/** How many of a picture's pixels a drawn one is wide. */
export interface Cells {
  /** Faces, hands and hair: as portraits are, in games that are known for them. */
  fine: number;
  clothes: number;
  world: number;
}

/** So many pixels wide, a face is still somebody's. */
const faceCells = 80;

/** The smallest face decides: everybody in a group has to be recognised. */
export function cellsFor(people: People, coarse = 1): Cells {
  const unit = unitOf(people.photo);
  const widths = headsOf(people).map(({ left, right }) => right - left);
  const fine = Math.round(clamp((Math.min(...widths) / faceCells) * coarse, 1, 3.4 * unit));
  return {
    fine,
    clothes: Math.max(2 * fine, Math.round(3 * unit)),
    world: Math.round(Math.max(2.5 * fine, 7.5 * unit * coarse)),
  };
}

const sheetOf = ({ width, height }: Photo, cell: number) =>
  [Math.ceil(width / cell), Math.ceil(height / cell)] as const;

/** Whole cells, also at the right and lower edge. */
const smallSheet = (photo: Photo, cell: number) => resize(photo, ...sheetOf(photo, cell));

const order = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5];

/** Between two colours pixels take turns; how far, is told by `blend`. */
function inColours({ data, width, height }: Photo, models: readonly Seen[], blend: number): Photo {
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

const coloursOf = ({ data }: Photo, isMeant: (at: number) => boolean = () => true): Seen[] => {
  const found: Seen[] = [];
  for (let at = 0; at < data.length / 3; at++) if (isMeant(at)) found.push(seen(data, at * 3));
  return found;
};

/** What is around people, in large pixels and as many colours as an old game had. */
export async function pixelWorld(photo: Photo, cell: number): Promise<Photo> {
  const small = await smallSheet(freshen(photo, 0.6, 1.3), cell);
  return inColours(small, typical(coloursOf(small), 24), 0.035);
}

/** Wider than its face, for ears and a hat's brim. */
const faceIn = ({ left, right, top, bottom }: Face, x: number, y: number) =>
  Math.hypot(((x - (left + right) / 2) / (right - left)) * 1.7, ((y - (top + bottom) / 2) / (bottom - top)) * 1.6) < 1;

/**
 * Each face has colours of its own, or a large pullover would leave it none but its own. They meet without taking turns, which would
 * blur eyes and glasses.
 */
function portraits(fine: Photo, cell: number, faces: readonly Face[], isBare: (at: number) => boolean): Photo {
  const { width: w, height: h } = fine;
  const out = inColours(fine, typicalAndRare(coloursOf(fine, isBare), 28), 0);
  for (const face of faces) {
    const isHere = (at: number) => faceIn(face, ((at % w) + 0.5) * cell, (Math.floor(at / w) + 0.5) * cell);
    const own: number[] = [];
    for (let at = 0; at < w * h; at++) if (isHere(at)) own.push(at);
    const colours = own.map((at) => seen(fine.data, at * 3));
    const models = typicalAndRare(colours, 24);
    const inks = models.map((model) => shown(model) as Ink);
    for (const [place, at] of own.entries()) out.data.set(inks[nearest(colours[place] as Seen, models)] as Ink, at * 3);
  }
  return out;
}

const outline: Ink = [26, 20, 40];

/** Where people are, and a dark edge around them, as figures in a game have it. */
function edged(cover: Mask, w: number): Mask {
  const edge = new Float32Array(cover.length);
  for (let at = 0; at < cover.length; at++) {
    const x = at % w;
    if ((cover[at] as number) > 0.5) edge[at] = 1;
    else if (
      (x > 0 && (cover[at - 1] as number) > 0.5) ||
      (x < w - 1 && (cover[at + 1] as number) > 0.5) ||
      (cover[at - w] ?? 0) > 0.5 ||
      (cover[at + w] ?? 0) > 0.5
    )
      edge[at] = 0.5;
  }
  return edge;
}

/** People in a world of larger pixels than theirs, so many times as large as they come. */
export async function pixelPeople(people: People, world: Photo, cells: Cells, finer: number): Promise<Photo> {
  const { width, height } = people.photo;
  const { photo, skin, hair } = await likenessOf(people, { range: 24, rounds: 2 });
  const [w, h] = sheetOf(photo, cells.clothes);
  const bare = skin.map((value, at) => Math.max(value, hair[at] as number));
  const [cloth, fine, cover, head] = await Promise.all([
    smallSheet(photo, cells.clothes),
    smallSheet(photo, cells.fine),
    resizeMask(people.mask, photo, w, h),
    resizeMask(bare, photo, w, h),
  ]);
  const edge = edged(cover, w);
  const isFine = (x: number, y: number) =>
    (head[Math.floor(y / cells.clothes) * w + Math.floor(x / cells.clothes)] as number) > 0.3;
  const faces = portraits(fine, cells.fine, people.faces, (at) =>
    isFine((at % fine.width) * cells.fine, Math.floor(at / fine.width) * cells.fine),
  );
  const clothes = inColours(
    cloth,
    typicalAndRare(
      coloursOf(cloth, (at) => edge[at] === 1),
      28,
    ),
    0.02,
  );
  const out = enlarged(world, width, height, cells.world);
  for (let y = 0, at = 0; y < height; y++)
    for (let x = 0; x < width; x++, at += 3) {
      const place = Math.floor(y / cells.clothes) * w + Math.floor(x / cells.clothes);
      if (!edge[place]) continue;
      const isHead = (head[place] as number) > 0.3;
      const from = isHead ? (Math.floor(y / cells.fine) * fine.width + Math.floor(x / cells.fine)) * 3 : place * 3;
      const { data } = isHead ? faces : clothes;
      for (let part = 0; part < 3; part++)
        out.data[at + part] = edge[place] === 1 ? (data[from + part] as number) : (outline[part] as number);
    }
  return finer === 1 ? out : enlarged(out, width * finer, height * finer, finer, 0);
}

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
