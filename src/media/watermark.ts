import type { Rect, Size } from '../platform/window';

/** The mark's width divided by its height. */
const ratio = 2.82421875;

/** Where the app's mark stands in a picture: it covers 1.5 % of it, but never more than 60 % of its width. */
export function watermarkBox({ width, height }: Size): Rect {
  const markWidth = width * Math.min(Math.sqrt((0.015 * ratio * height) / width), 0.6);
  const markHeight = markWidth / ratio;
  const left = (width - markWidth) / 2;
  const top = ((height - markHeight) * 8) / 9;
  return { left, top, right: left + markWidth, bottom: top + markHeight };
}
