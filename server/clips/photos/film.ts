import type { Draw, Size } from '../frame.ts';

/** What photos become: a frame's size, and what is seen at each second. */
export interface PhotoFilm {
  size: Size;
  draw: Draw;
}

const even = (value: number) => Math.round(value / 2) * 2;

/** A clip keeps the photo's shape, between 9:16 and 16:9; its short side has 720 pixels. */
export function clipSize({ width, height }: Size): Size {
  const ratio = Math.min(16 / 9, Math.max(9 / 16, width / height));
  return ratio < 1 ? { width: 720, height: even(720 / ratio) } : { width: even(720 * ratio), height: 720 };
}
