import { pictures } from '../../platform/pictures';
import type { Rect, Size } from '../../platform/window';

/** A picture of this size from a part of a photo, for a painting that counts in the photo's pixels. */
export const drawPart = (
  { left, top, right, bottom }: Rect,
  size: Size,
  paint: (context: OffscreenCanvasRenderingContext2D) => void,
): Promise<ImageBitmap> =>
  pictures.draw(size, (context) => {
    context.scale(size.width / (right - left), size.height / (bottom - top));
    context.translate(-left, -top);
    paint(context);
  });
