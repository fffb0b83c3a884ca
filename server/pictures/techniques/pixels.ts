import { clamp } from '../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { nearest, seen, shown, typical } from '../base/seen.ts';
import { freshen, levels, readableFaces } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { type Ink, ink } from './inks.ts';
import { faceWidth, unitOf } from './study.ts';

/** How large one pixel may be, so that a face still is somebody's. */
export function cellFor(people: People, coarse = 1): number {
  const unit = unitOf(people.photo);
  return Math.max(2, Math.round(clamp((faceWidth(people) / 34) * coarse, 5 * unit, 8.6 * unit)));
}

const sheetOf = ({ width, height }: Photo, cell: number) =>
  [Math.ceil(width / cell), Math.ceil(height / cell)] as const;

/** People as large pixels, with what each covers; strong in colour and with a dark edge, as figures in a game. */
export async function pixelPeople(people: People, cell: number): Promise<{ photo: Photo; mask: Mask }> {
  const lit = await readableFaces(freshen(people.photo, 0.7, 1.35), people.faces, 0.35);
  const [w, h] = sheetOf(lit, cell);
  const photo = await resize(lit, w, h);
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

/** Leaves as many colours as an old game had; between two of them pixels take turns. */
export function fewColours(photo: Photo, count: number): Photo {
  const colours = Array.from({ length: photo.data.length / 3 }, (_, at) => seen(photo.data, at * 3));
  const models = typical(colours, count);
  const inks = models.map((model) => shown(model) as Ink);
  const data = new Uint8ClampedArray(photo.data.length);
  for (const [at, [light, red, yellow]] of colours.entries())
    data.set(inks[nearest([light + 0.035 * turnOf(photo, at), red, yellow], models)] as Ink, at * 3);
  return { ...photo, data };
}

const turnOf = ({ width: w }: Photo, at: number) =>
  (order[(Math.floor(at / w) & 3) * 4 + ((at % w) & 3)] as number) / 15 - 0.5;

/** The few tones of a small old screen, from dark to light. Each gets its share of the picture, or all would be pale. */
export function onScreen(photo: Photo, tones: readonly string[]): Photo {
  const inks = tones.map(ink);
  const shares = Array.from({ length: 21 }, (_, at) => at / 20);
  const ladder = levels(photo, shares);
  const data = new Uint8ClampedArray(photo.data.length);
  for (let at = 0; at < data.length / 3; at++) {
    const light = lightness(photo.data, at * 3);
    const above = ladder.findIndex((level) => level >= light);
    const rank = above < 0 ? 1 : above / 20;
    const tone = 0.4 * rank + 0.6 * (light / 255) + 0.1 * turnOf(photo, at);
    data.set(inks[Math.round(clamp(tone * (inks.length - 1), 0, inks.length - 1))] as Ink, at * 3);
  }
  return { ...photo, data };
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
