import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { nearest, seen, shown, typical } from '../base/seen.ts';
import { freshen, readableFaces } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import type { Ink } from './inks.ts';
import { clearFeatures } from './skin.ts';
import { faceWidth, scaled, studyOf, unitOf } from './study.ts';

/** How large one pixel may be, so that a face still is somebody's. */
export function cellFor(people: People, coarse = 1): number {
  const unit = unitOf(people.photo);
  return Math.max(2, Math.round(clamp((1.9 * unit + faceWidth(people) / 46) * coarse, 3 * unit, 10 * unit)));
}

const sheetOf = ({ width, height }: Photo, cell: number) =>
  [Math.ceil(width / cell), Math.ceil(height / cell)] as const;

/**
 * A picture as somebody would set it in pixels: in calm areas, with clear eyes and mouths. Merely made small, it would be a bad
 * photo.
 */
export async function pixelSheet(people: People, cell: number): Promise<Photo> {
  const half = await scaled(people, 0.5);
  const lit = { ...half, photo: await readableFaces(freshen(half.photo, 0.7, 1.35), half.faces, 0.35) };
  const { photo } = await studyOf(lit, { range: 24, rounds: 2, asItIs: true, smallFace: 60 });
  const features = await clearFeatures(half, photo, faceWidth(half));
  const [lips, mouth] = [
    await insideRings(photo, half.faces, rings.lips),
    await insideRings(photo, half.faces, rings.mouth),
  ];
  // Of a face that is a few pixels wide, the mouth would be the first to go.
  const red = 0.42 * smooth(56, 24, (faceWidth(half) * 2) / cell);
  for (let at = 0; at < features.length; at++) {
    const dark = 1 - 0.65 * (features[at] as number);
    const pale = 1 - red * Math.max(0, (lips[at] as number) - (mouth[at] as number));
    photo.data[at * 3] = (photo.data[at * 3] as number) * dark * (0.5 + 0.5 * pale);
    photo.data[at * 3 + 1] = (photo.data[at * 3 + 1] as number) * dark * pale;
    photo.data[at * 3 + 2] = (photo.data[at * 3 + 2] as number) * dark * pale;
  }
  return resize(photo, ...sheetOf(people.photo, cell));
}

/** People as large pixels, with what each covers; strong in colour and with a dark edge, as figures in a game. */
export async function pixelPeople(people: People, cell: number): Promise<{ photo: Photo; mask: Mask }> {
  const [w, h] = sheetOf(people.photo, cell);
  const photo = await pixelSheet(people, cell);
  const cover = await resizeMask(people.mask, people.photo, w, h);
  const mask = cover.map((value) => (value > 0.5 ? 1 : 0));
  const edge = mask.slice();
  for (let at = 0; at < mask.length; at++) {
    if (mask[at]) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    const isBeside =
      (x > 0 && mask[at - 1]) || (x < w - 1 && mask[at + 1]) || (y > 0 && mask[at - w]) || (y < h - 1 && mask[at + w]);
    if (!isBeside) continue;
    edge[at] = 1;
    photo.data.set([26, 20, 40], at * 3);
  }
  return { photo, mask: edge };
}

export const smallSheet = async (photo: Photo, cell: number) => resize(photo, ...sheetOf(photo, cell));

const order = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5];

/** Wider than its face, for ears and a hat's brim. */
const faceIn = ({ left, right, top, bottom }: Face, cell: number, x: number, y: number) =>
  Math.hypot(
    (((x + 0.5) * cell - (left + right) / 2) / (right - left)) * 1.7,
    (((y + 0.5) * cell - (top + bottom) / 2) / (bottom - top)) * 1.6,
  ) < 1;

/**
 * Leaves as many colours as an old game had; between two of them pixels take turns. Each face has some of its own, or a large
 * sky and a pullover would leave it none but theirs. There, taking turns would blur eyes and glasses.
 */
export function fewColours(photo: Photo, count: number, { faces, mask, photo: whole }: People, cell: number): Photo {
  const { width: w } = photo;
  const colours = Array.from({ length: photo.data.length / 3 }, (_, at) => seen(photo.data, at * 3));
  const isSomebody = (x: number, y: number) => {
    const [column, row] = [x, y].map((place) => Math.floor((place + 0.5) * cell)) as [number, number];
    return (mask[Math.min(row, whole.height - 1) * whole.width + Math.min(column, whole.width - 1)] as number) > 0.3;
  };
  const whose = colours.map((_, at) => {
    const [x, y] = [at % w, Math.floor(at / w)];
    return isSomebody(x, y) ? faces.findIndex((face) => faceIn(face, cell, x, y)) : -1;
  });
  const data = new Uint8ClampedArray(photo.data.length);
  for (const owner of [-1, ...faces.keys()]) {
    const own = colours.filter((_, at) => whose[at] === owner);
    const models = typical(own, owner < 0 ? count : 14);
    const inks = models.map((model) => shown(model) as Ink);
    const blend = owner < 0 ? 0.035 : 0.012;
    for (const [at, [light, red, yellow]] of colours.entries())
      if (whose[at] === owner)
        data.set(inks[nearest([light + blend * turnOf(photo, at), red, yellow], models)] as Ink, at * 3);
  }
  return { ...photo, data };
}

const turnOf = ({ width: w }: Photo, at: number) =>
  (order[(Math.floor(at / w) & 3) * 4 + ((at % w) & 3)] as number) / 15 - 0.5;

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
export function enlarged(small: Photo, width: number, height: number, cell: number): Photo {
  const data = new Uint8ClampedArray(width * height * 3);
  const line = Math.max(1, Math.round(cell / 7));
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
