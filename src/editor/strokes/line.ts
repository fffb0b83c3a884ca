import type { Rect } from '../../platform/window';
import type { Point } from '../core/view';

export type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

const middle = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });

/**
 * Leads a smooth line past the points, as far as it comes within reach of the region. It runs with each frame of a
 * stroke, so it makes nothing new for each point.
 */
export function traceLine(context: Context, points: readonly Point[], region: Rect, reach: number): void {
  const [left, right] = [region.left - reach, region.right + reach];
  const [top, bottom] = [region.top - reach, region.bottom + reach];
  const last = points.length - 1;
  let isOpen = false;
  for (let index = 0; index <= last; index++) {
    const to = points[index] as Point;
    const from = points[index - 1] ?? to;
    const before = points[index - 2] ?? from;
    const isTouched =
      Math.min(before.x, from.x, to.x) < right &&
      Math.max(before.x, from.x, to.x) > left &&
      Math.min(before.y, from.y, to.y) < bottom &&
      Math.max(before.y, from.y, to.y) > top;
    if (isTouched) {
      if (!isOpen) context.moveTo((before.x + from.x) / 2, (before.y + from.y) / 2);
      const [x, y] = index === last ? [to.x, to.y] : [(from.x + to.x) / 2, (from.y + to.y) / 2];
      context.quadraticCurveTo(from.x, from.y, x, y);
    }
    isOpen = isTouched;
  }
  // A single point leaves a dot, which a line without any length would not.
  const [only] = points;
  if (only && !last && isOpen) context.lineTo(only.x + reach / 100, only.y);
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
