import { graphicsLosses } from '../../platform/graphics';
import type { Size } from '../../platform/window';

type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

interface Copy {
  place: string;
  picture?: ImageBitmap;
}

/** For each picture, by the canvas it was drawn on. */
const copies = new WeakMap<ImageBitmap, WeakMap<Context['canvas'], Copy>>();

/**
 * Draws a picture as large as its photo. To change its size takes ten times as long as to draw it, so whoever draws it at
 * the same place again gets a copy in that size.
 */
export function cover(context: Context, picture: ImageBitmap, { width, height }: Size): void {
  const { canvas } = context;
  const transform = context.getTransform();
  const place = `${graphicsLosses.peek()} ${canvas.width} ${canvas.height} ${transform}`;
  const known = copies.get(picture) ?? new WeakMap<Context['canvas'], Copy>();
  copies.set(picture, known);
  const copy = known.get(canvas);
  if (copy?.place !== place) {
    known.set(canvas, { place });
    context.drawImage(picture, 0, 0, width, height);
    return;
  }
  if (!copy.picture) {
    const whole = new OffscreenCanvas(canvas.width, canvas.height);
    const own = whole.getContext('2d') as OffscreenCanvasRenderingContext2D;
    own.setTransform(transform);
    own.drawImage(picture, 0, 0, width, height);
    // Drawing a canvas asks it each time whether it has changed.
    copy.picture = whole.transferToImageBitmap();
  }
  context.resetTransform();
  context.drawImage(copy.picture, 0, 0);
  context.setTransform(transform);
}
