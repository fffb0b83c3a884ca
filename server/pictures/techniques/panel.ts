import { type Photo, resize } from '../base/photo.ts';
import type { Ink } from './inks.ts';


/** How much of a picture its people cover. */
export const fullness = (mask: Float32Array) => mask.reduce((sum, value) => sum + value, 0) / mask.length;

function fill({ data, width, height }: Photo, x: number, y: number, wide: number, tall: number, ink: Ink): void {
  for (let row = Math.max(0, y); row < Math.min(height, y + tall); row++)
    for (let at = (row * width + Math.max(0, x)) * 3; at < (row * width + Math.min(width, x + wide)) * 3; at += 3)
      data.set(ink, at);
}

/** Copies a picture into a larger one, in which it has room. */
export function paste(page: Photo, { data, width, height }: Photo, left: number, top: number): void {
  for (let row = 0; row < height; row++)
    page.data.set(data.subarray(row * width * 3, (row + 1) * width * 3), ((top + row) * page.width + left) * 3);
}

/**
 * Puts a picture into the middle of a page, with borders from the inner to the outer one: people who fill their photo
 * leave no room for a place behind them. `share` is its part of the page's width.
 */
export async function inPanel(page: Photo, picture: Photo, share: number, borders: readonly [ink: Ink, width: number][]): Promise<Photo> {
  const { width: w, height: h } = page;
  const inner = await resize(picture, w * share, h * share);
  const [left, top] = [Math.round((w - inner.width) / 2), Math.round((h - inner.height) / 2)];
  const unit = Math.sqrt(w * h) / 1000;
  const out = { ...page, data: page.data.slice() };
  let side = borders.reduce((sum, [, width]) => sum + Math.round(width * unit), 0);
  for (const [ink, width] of [...borders].reverse()) {
    fill(out, left - side, top - side, inner.width + 2 * side, inner.height + 2 * side, ink);
    side -= Math.round(width * unit);
  }
  paste(out, inner, left, top);
  return out;
}
