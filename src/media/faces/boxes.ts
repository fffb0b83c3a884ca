import { areaOf, clipped } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';

/** Boxes found in a picture, as they lie in a copy of another size. */
export function scaledBoxes(boxes: readonly Rect[], from: Size, to: Size): Rect[] {
  const scale = to.width / from.width;
  return boxes.map(({ left, top, right, bottom }) =>
    clipped({ left: left * scale, top: top * scale, right: right * scale, bottom: bottom * scale }, to),
  );
}

const mostSubjects = 3;

/** The main subjects, largest first: at most three, and none but the largest below a tenth of the picture. */
export function selectMainBoxes(boxes: readonly Rect[], { width, height }: Size): Rect[] {
  return boxes
    .toSorted((a, b) => Math.round(areaOf(b) - areaOf(a)))
    .slice(0, mostSubjects)
    .filter((box, place) => place === 0 || areaOf(box) >= 0.1 * width * height);
}
