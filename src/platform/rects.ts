import type { Rect, Size } from './window';

export const wholeOf = ({ width, height }: Size): Rect => ({ left: 0, top: 0, right: width, bottom: height });

export const sizeOf = ({ left, top, right, bottom }: Rect): Size => ({ width: right - left, height: bottom - top });

export const areaOf = ({ left, top, right, bottom }: Rect): number => (right - left) * (bottom - top);

/** How large the part is that lies in both. */
export function commonArea(a: Rect, b: Rect): number {
  const width = Math.min(a.right, b.right) - Math.max(a.left, b.left);
  const height = Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top);
  return width <= 0 || height <= 0 ? 0 : width * height;
}

/** What of a rectangle lies within a picture. */
export const clipped = ({ left, top, right, bottom }: Rect, { width, height }: Size): Rect => ({
  left: Math.max(0, left),
  top: Math.max(0, top),
  right: Math.min(width, right),
  bottom: Math.min(height, bottom),
});

/** A rectangle with the same middle, larger by the factor. */
export function grown({ left, top, right, bottom }: Rect, factor: number): Rect {
  const [x, y] = [((right - left) / 2) * (factor - 1), ((bottom - top) / 2) * (factor - 1)];
  return { left: left - x, top: top - y, right: right + x, bottom: bottom + y };
}

/** A rectangle with room around it, or without its rim when that is less than nothing. */
export const grownBy = ({ left, top, right, bottom }: Rect, rim: number): Rect => ({
  left: left - rim,
  top: top - rim,
  right: right + rim,
  bottom: bottom + rim,
});

/** The largest rectangle of a shape, width divided by height, in the middle of another. */
export function largestOf(ratio: number, { left, top, right, bottom }: Rect): Rect {
  const width = Math.min(right - left, (bottom - top) * ratio);
  const [x, y] = [(right - left - width) / 2, (bottom - top - width / ratio) / 2];
  return { left: left + x, top: top + y, right: right - x, bottom: bottom - y };
}
