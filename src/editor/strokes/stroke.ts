import type { Point } from '../core/view';

export interface Brush {
  /**
   * A line with a sharp edge, one that closes to an area, or one whose edge runs out softly. An inversion swaps what is
   * painted and what is free, between the two corners that are its points.
   */
  readonly kind: 'line' | 'lasso' | 'soft' | 'inversion';
  /** Takes paint away instead of laying it on. */
  readonly erases: boolean;
  readonly width: number;
  /** Of a soft brush's paint; all others cover. */
  readonly opacity: number;
}

/** What one finger has drawn, in the photo's own pixels. */
export interface Stroke {
  readonly brush: Brush;
  readonly points: readonly Point[];
}

const distance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y);

/** Adds the places that lie far enough apart to shape the line; the others would only make it tremble. */
export function extended({ brush, points }: Stroke, places: readonly Point[]): Stroke {
  const all = [...points];
  for (const { x, y } of places) {
    const last = all.at(-1);
    if (!last || all.length < 2 || distance(last, { x, y }) > Math.max(brush.width / 4, 1)) all.push({ x, y });
  }
  return { brush, points: all };
}

/** What is kept of a stroke when the finger has left: nothing of a tap, nor of a lasso whose ends lie far apart. */
export function finished({ brush, points }: Stroke): Stroke | undefined {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last || points.length < 3) return undefined;
  if (brush.kind !== 'lasso') return { brush, points };
  const way = points.reduce((sum, point, index) => sum + distance(points[index - 1] ?? point, point), 0);
  return distance(first, last) > way / 5 ? undefined : { brush, points: [...points, first] };
}

export function isClosed({ brush, points }: Stroke): boolean {
  const [first, last] = [points[0], points.at(-1)];
  return brush.kind === 'lasso' && points.length > 3 && first?.x === last?.x && first?.y === last?.y;
}
