import { areaOf, clipped, grownBy } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';

/** The largest part of a room beside what stands in its way. */
function beside(room: Rect, obstacle: Rect): Rect {
  const left = Math.max(room.left, obstacle.left);
  const top = Math.max(room.top, obstacle.top);
  const right = Math.min(room.right, obstacle.right);
  const bottom = Math.min(room.bottom, obstacle.bottom);
  if (left >= right || top >= bottom) return room;
  const parts = [
    { ...room, right: left },
    { ...room, left: right },
    { ...room, bottom: top },
    { ...room, top: bottom },
  ];
  return parts.filter((part) => areaOf(part) > 0).toSorted((a, b) => areaOf(b) - areaOf(a))[0] ?? room;
}

/** A square around a face, larger than it by the factor, as far as it lies in the photo and leaves others out. */
export function expandRectInImage(face: Rect, others: readonly Rect[], factor: number, photo: Size): Rect {
  const { left, top, right, bottom } = face;
  const [x, y] = [(left + right) / 2, (top + bottom) / 2];
  const half = (Math.max(right - left, bottom - top) * factor) / 2;
  const square = clipped(grownBy({ left: x, top: y, right: x, bottom: y }, half), photo);
  if (!others.length) return square;
  const room = others.reduce(beside, square);
  // Heads often touch; the face itself is never cut.
  return {
    left: Math.min(room.left, left),
    top: Math.min(room.top, top),
    right: Math.max(room.right, right),
    bottom: Math.max(room.bottom, bottom),
  };
}
