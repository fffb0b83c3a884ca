import { grownBy } from '../../platform/rects';
import type { Rect } from '../../platform/window';

/**
 * Draws thin frames in the photo's pixels, as wide on the screen at any scale. The one that was just chosen closes in
 * on its region while `sinceChoice` goes from 0 to 1.
 */
export function paintRegions(
  context: CanvasRenderingContext2D,
  regions: readonly Rect[],
  chosen: Rect | undefined,
  scale: number,
  sinceChoice: number,
): void {
  const pixel = 1 / scale;
  const frame = (region: Rect, width: number, color: string) => {
    const { left, top, right, bottom } = region;
    const radius = Math.min(12 * pixel, (right - left) / 4, (bottom - top) / 4);
    context.beginPath();
    context.roundRect(left, top, right - left, bottom - top, Math.max(0, radius));
    // A dark rim, or white frames would be lost on a white wall.
    context.strokeStyle = 'rgb(0 0 0 / 30%)';
    context.lineWidth = (width + 1.5) * pixel;
    context.stroke();
    context.strokeStyle = color;
    context.lineWidth = width * pixel;
    context.stroke();
  };
  for (const region of regions) if (region !== chosen) frame(region, 1.5, 'rgb(255 255 255 / 60%)');
  if (chosen) frame(grownBy(chosen, 14 * pixel * Math.max(0, 1 - sinceChoice)), 2.5, 'white');
}
