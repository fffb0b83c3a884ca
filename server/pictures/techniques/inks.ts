import type { Photo } from '../base/photo.ts';

/** A colour as bytes on the screen. */
export type Ink = readonly [red: number, green: number, blue: number];

/** Reads "#ff8800". */
export const ink = (hex: string): Ink =>
  [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)) as unknown as Ink;

export const between = (a: Ink, b: Ink, share: number): Ink => [
  a[0] + (b[0] - a[0]) * share,
  a[1] + (b[1] - a[1]) * share,
  a[2] + (b[2] - a[2]) * share,
];

/** A sheet in one colour. */
export function flat({ width, height }: { width: number; height: number }, colour: Ink): Photo {
  const data = new Uint8ClampedArray(width * height * 3);
  for (let at = 0; at < data.length; at += 3) data.set(colour, at);
  return { data, width, height };
}

/** How far a place is from the middle of the nearest dot of a turned screen, in shares of their distance. */
export function screen(x: number, y: number, gap: number, cos: number, sin: number): number {
  const u = (x * cos + y * sin) / gap;
  const v = (y * cos - x * sin) / gap;
  return Math.hypot(u - Math.floor(u) - 0.5, v - Math.floor(v) - 0.5);
}
