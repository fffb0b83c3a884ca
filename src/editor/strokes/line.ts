import type { Rect } from '../../platform/window';
import { around, overlap, type Point } from '../core/view';

export type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

const middle = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });

/** Leads a smooth line past the points, as far as it comes within reach of the region. */
export function traceLine(context: Context, points: readonly Point[], region: Rect, reach: number): void {
  let isOpen = false;
  for (const [index, to] of points.entries()) {
    const from = points[index - 1] ?? to;
    const before = points[index - 2] ?? from;
    const isTouched = overlap(around([before, from, to], reach), region);
    if (isTouched) {
      const start = middle(before, from);
      if (!isOpen) context.moveTo(start.x, start.y);
      const end = index === points.length - 1 ? to : middle(from, to);
      context.quadraticCurveTo(from.x, from.y, end.x, end.y);
    }
    isOpen = isTouched;
  }
}

/** Leads a smooth line around an area; the last point is the first one again. */
export function traceLoop(context: Context, points: readonly Point[]): void {
  const [last, first, ...others] = [points.at(-2), ...points] as [Point, Point, ...Point[]];
  const start = middle(last, first);
  context.moveTo(start.x, start.y);
  let from = first;
  for (const to of others) {
    const end = middle(from, to);
    context.quadraticCurveTo(from.x, from.y, end.x, end.y);
    from = to;
  }
  context.closePath();
}
