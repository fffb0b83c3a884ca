import { wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { around } from '../core/view';
import { type Context, traceLine, traceLoop } from './line';
import { SoftLine } from './soft-line';
import { isClosed, type Stroke } from './stroke';

/** How far a brush paints around its line. */
export const reachOf = ({ brush }: Stroke): number => (brush.kind === 'soft' ? SoftLine.reach(brush) : brush.width / 2);

/** All that a stroke may have changed. */
export const boundsOf = (stroke: Stroke): Rect => around(stroke.points, reachOf(stroke));

/**
 * Draws a stroke on a canvas that counts in the photo's pixels, whatever its own size. It is one shape, no denser where
 * it crosses itself. A growing one brings its soft line along, and only the region is in need of it.
 */
export function drawStroke(
  context: Context,
  stroke: Stroke,
  color: string,
  photo: Size,
  { region = wholeOf(photo), softLine }: { region?: Rect; softLine?: SoftLine | undefined } = {},
): void {
  const { brush, points } = stroke;
  context.save();
  if (brush.erases) context.globalCompositeOperation = 'destination-out';
  if (brush.kind === 'soft') {
    if (!brush.erases) context.globalAlpha = brush.opacity;
    const line = softLine ?? SoftLine.of(stroke, color, boundsOf(stroke), photo);
    line.paint(context);
    // Even its middle doesn't cover all, and a trace of what was erased would stay.
    if (brush.erases) line.paint(context);
  } else if (brush.kind === 'inversion') {
    const { left, top, right, bottom } = around(points, 0);
    context.globalCompositeOperation = 'xor';
    context.fillStyle = color;
    context.fillRect(left, top, right - left, bottom - top);
  } else {
    context.fillStyle = context.strokeStyle = color;
    context.lineWidth = brush.width;
    context.lineCap = context.lineJoin = 'round';
    context.beginPath();
    if (isClosed(stroke)) {
      traceLoop(context, points);
      context.fill();
    } else traceLine(context, points, region, brush.width);
    context.stroke();
  }
  context.restore();
}
