import type { Rect, Size } from '../../platform/window';

const area = ({ left, top, right, bottom }: Rect): number => (right - left) * (bottom - top);

/** A box around the same middle, larger by a factor, as far as it lies within the picture. */
export function grownBox({ left, top, right, bottom }: Rect, factor: number, { width, height }: Size): Rect {
  const [x, y] = [(left + right) / 2, (top + bottom) / 2];
  const [halfWidth, halfHeight] = [((right - left) / 2) * factor, ((bottom - top) / 2) * factor];
  return {
    left: Math.max(0, x - halfWidth),
    top: Math.max(0, y - halfHeight),
    right: Math.min(width, x + halfWidth),
    bottom: Math.min(height, y + halfHeight),
  };
}

/** Boxes found in a picture, as they lie in a copy of another size. */
export function scaledBoxes(boxes: readonly Rect[], from: Size, to: Size): Rect[] {
  const scale = to.width / from.width;
  return boxes.map(({ left, top, right, bottom }) => ({
    left: Math.max(0, left * scale),
    top: Math.max(0, top * scale),
    right: Math.min(to.width, right * scale),
    bottom: Math.min(to.height, bottom * scale),
  }));
}

const mostSubjects = 3;

/** The main subjects, largest first: at most three, and none but the largest below a tenth of the picture. */
export function selectMainBoxes(boxes: readonly Rect[], { width, height }: Size): Rect[] {
  return boxes
    .toSorted((a, b) => Math.round(area(b) - area(a)))
    .slice(0, mostSubjects)
    .filter((box, place) => place === 0 || area(box) >= 0.1 * width * height);
}
