import { clamp } from '../../common/numbers';
import type { Rect } from '../../platform/window';
import type { Point } from '../core/view';
import { dragCropWindow, Edge } from './crop-drag';

/** All edges at once: the box goes along as it is. */
const wholeBox = Edge.left + Edge.top + Edge.right + Edge.bottom;

/** Which edges of a box a finger takes hold of, on the screen: one by its mark, two at a corner, all in the middle. */
export function gripOn(box: Rect, photo: Rect, { x, y }: Point): number {
  const { left, top, right, bottom } = box;
  const [middle, center] = [(left + right) / 2, (top + bottom) / 2];
  const [thin, long] = [20, 36];
  const zones: [edges: number, x: number, y: number, width: number, height: number][] = [
    [Edge.left, left, center, thin, long],
    [Edge.top, middle, top, long, thin],
    [Edge.right, right, center, thin, long],
    [Edge.bottom, middle, bottom, long, thin],
    [Edge.left + Edge.top, left, top, long, long],
    [Edge.left + Edge.bottom, left, bottom, long, long],
    [Edge.right + Edge.top, right, top, long, long],
    [Edge.right + Edge.bottom, right, bottom, long, long],
    [wholeBox, middle, center, (photo.right - photo.left) / 2, (photo.bottom - photo.top) / 2],
  ];
  const zone = zones.find(
    ([, atX, atY, width, height]) => Math.abs(x - atX) <= width / 2 && Math.abs(y - atY) <= height / 2,
  );
  return zone?.[0] ?? Edge.none;
}

/** The flattest and the steepest box, unless the photo itself is flatter or steeper. */
const most = 7 / 3;

/** The box after the finger has gone that far. */
export function dragCut(box: Rect, edges: number, by: Point, photo: Rect): Rect {
  if (edges === wholeBox) {
    const x = clamp(by.x, photo.left - box.left, photo.right - box.right);
    const y = clamp(by.y, photo.top - box.top, photo.bottom - box.bottom);
    return { left: box.left + x, top: box.top + y, right: box.right + x, bottom: box.bottom + y };
  }
  const [width, height] = [photo.right - photo.left, photo.bottom - photo.top];
  const range = { min: Math.min(1 / most, width / height), max: Math.max(most, width / height) };
  return dragCropWindow(box, edges, by, range, photo, Math.min(width, height) / 4);
}
