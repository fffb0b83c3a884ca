import type { Rect, Size } from './window';

export const wholeOf = ({ width, height }: Size): Rect => ({ left: 0, top: 0, right: width, bottom: height });

export const areaOf = ({ left, top, right, bottom }: Rect): number => (right - left) * (bottom - top);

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
