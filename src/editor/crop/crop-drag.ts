import { clamp } from '../../common/numbers';
import type { Rect } from '../../platform/window';
import { middleOf, type Point } from '../core/view';
import type { CropRatioRange } from './ratio-range';

/** The edges of the crop window that a finger holds, added up; a corner is two of them. */
export const Edge = { none: 0, left: 1, top: 2, right: 4, bottom: 8 } as const;

/** Which edges a touch takes hold of: a corner within 40 pixels, an edge within 20. */
export function cropHandleHitTest(window: Rect, { x, y }: Point): number {
  const { left, top, right, bottom } = window;
  const middle = middleOf(window);
  const [width, height] = [right - left, bottom - top];
  const boxes: [edges: number, x: number, y: number, width: number, height: number][] = [
    [Edge.left + Edge.top, left, top, 80, 80],
    [Edge.right + Edge.top, right, top, 80, 80],
    [Edge.left + Edge.bottom, left, bottom, 80, 80],
    [Edge.right + Edge.bottom, right, bottom, 80, 80],
    [Edge.left, left, middle.y, 40, height],
    [Edge.top, middle.x, top, width, 40],
    [Edge.right, right, middle.y, 40, height],
    [Edge.bottom, middle.x, bottom, width, 40],
  ];
  const hit = boxes.find(
    ([, boxX, boxY, boxWidth, boxHeight]) =>
      x >= boxX - boxWidth / 2 && x < boxX + boxWidth / 2 && y >= boxY - boxHeight / 2 && y < boxY + boxHeight / 2,
  );
  return hit?.[0] ?? Edge.none;
}

/** One direction of a drag: which way the held edge goes, and how much room it has. */
interface Axis {
  /** -1: the edge with the smaller number is held, 1: the other one, 0: none. */
  held: -1 | 0 | 1;
  start: number;
  end: number;
  by: number;
  from: number;
  to: number;
}

const heldOf = (edges: number, low: number, high: number) => (edges & low ? -1 : edges & high ? 1 : 0);
const roomOf = ({ held, start, end, from, to }: Axis) => (held === 0 ? to - from : held < 0 ? end - from : to - start);

/** A side of the new length: the edge that isn't held stays, or the middle does as far as there is room. */
function placed({ held, start, end, from, to }: Axis, length: number): [start: number, end: number] {
  if (held < 0) return [end - length, end];
  if (held > 0) return [start, start + length];
  const first = clamp((start + end - length) / 2, from, Math.max(from, to - length));
  return [first, first + length];
}

/**
 * The crop window after a finger has moved the edges that it holds, in a resolved range of ratios. The window keeps
 * within the bounds and at least so long and wide, unless there is no room for that.
 */
export function dragCropWindow(
  window: Rect,
  edges: number,
  by: Point,
  range: CropRatioRange,
  bounds: Rect,
  leastSide = 50,
): Rect {
  const { min, max } = range;
  const x: Axis = {
    held: heldOf(edges, Edge.left, Edge.right),
    ...{ start: window.left, end: window.right, by: by.x, from: bounds.left, to: bounds.right },
  };
  const y: Axis = {
    held: heldOf(edges, Edge.top, Edge.bottom),
    ...{ start: window.top, end: window.bottom, by: by.y, from: bounds.top, to: bounds.bottom },
  };
  if (!x.held && !y.held) return window;
  const leastWidth = Math.max(leastSide, leastSide * min);
  const leastHeight = Math.max(leastSide, leastSide / max);
  let width = clamp(x.end - x.start + x.held * x.by, Math.min(leastWidth, roomOf(x)), roomOf(x));
  let height = clamp(y.end - y.start + y.held * y.by, Math.min(leastHeight, roomOf(y)), roomOf(y));
  if (min === max) {
    // The corner's window reaches at least to the finger, on both sides.
    const wanted = !y.held ? width : !x.held ? height * min : Math.max(width, height * min);
    width = Math.min(wanted, roomOf(x), roomOf(y) * min);
    height = width / min;
  } else if (x.held && y.held) {
    width = Math.min(clamp(width, height * min, height * max), roomOf(x));
    height = clamp(height, width / max, width / min);
  } else if (x.held) width = Math.min(clamp(width, height * min, height * max), roomOf(x));
  else height = Math.min(clamp(height, width / max, width / min), roomOf(y));
  const [left, right] = placed(x, width);
  const [top, bottom] = placed(y, height);
  return { left, top, right, bottom };
}
