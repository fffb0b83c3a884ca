import { systemClock } from '../../common/clock';
import { graphicsLosses } from '../../platform/graphics';
import type { Size } from '../../platform/window';
import type { Context } from '../strokes/line';

/** So long after its last move a picture rests. */
const restTime = 200;

interface Copy {
  place: string;
  picture?: ImageBitmap;
}

/** For each picture, by the canvas it was drawn on. */
const copies = new WeakMap<ImageBitmap, WeakMap<Context['canvas'], Copy>>();

/**
 * Draws a picture as large as its photo. To change its size takes ten times as long as to draw it, so where it rests on the
 * screen it gets a copy in that size: a finger may begin to paint next, and should not have to wait.
 */
export function cover(context: Context, picture: ImageBitmap, size: Size): void {
  const { width, height } = size;
  const { canvas } = context;
  const transform = context.getTransform();
  const place = `${graphicsLosses.peek()} ${canvas.width} ${canvas.height} ${transform}`;
  const known = copies.get(picture) ?? new WeakMap<Context['canvas'], Copy>();
  copies.set(picture, known);
  const copy = known.get(canvas);
  if (copy?.place === place && copy.picture) {
    context.resetTransform();
    context.drawImage(copy.picture, 0, 0);
    context.setTransform(transform);
    return;
  }
  context.drawImage(picture, 0, 0, width, height);
  if (copy?.place === place || !(canvas instanceof HTMLCanvasElement)) return;
  const next: Copy = { place };
  known.set(canvas, next);
  systemClock.after(restTime, () => {
    const isShown = known.get(canvas) === next && picture.width && canvas.width;
    if (isShown) next.picture = scaled(picture, size, canvas, transform);
  });
}

/** As large as the canvas. */
function scaled(picture: ImageBitmap, { width, height }: Size, canvas: Size, transform: DOMMatrix): ImageBitmap {
  const copy = new OffscreenCanvas(canvas.width, canvas.height);
  const context = copy.getContext('2d') as OffscreenCanvasRenderingContext2D;
  context.setTransform(transform);
  context.drawImage(picture, 0, 0, width, height);
  // Drawing a canvas asks it each time whether it has changed.
  return copy.transferToImageBitmap();
}
