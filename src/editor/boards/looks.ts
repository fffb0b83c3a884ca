import type { Size } from '../../platform/window';
import type { Context } from '../strokes/line';

interface Layers {
  size: Size;
  photo: ImageBitmap;
  /** The other photo, which lies hidden below; it may have another size. */
  hidden: ImageBitmap;
  paintStrokes(): void;
}

/** How a board's photos and strokes make one picture, on a canvas that is empty and counts in the photo's pixels. */
export type Look = (context: Context, layers: Layers) => void;

const cover = (context: Context, picture: ImageBitmap, { width, height }: Size): void =>
  context.drawImage(picture, 0, 0, width, height);

/** The hidden photo shows where strokes lie. */
export const touchedUp: Look = (context, { size, photo, hidden, paintStrokes }) => {
  paintStrokes();
  context.globalCompositeOperation = 'source-in';
  cover(context, hidden, size);
  context.globalCompositeOperation = 'destination-over';
  cover(context, photo, size);
};

/** The hidden photo, tinted where no strokes lie. */
export const maskPreview: Look = (context, { size, hidden, paintStrokes }) => {
  paintStrokes();
  context.globalCompositeOperation = 'source-out';
  context.fillStyle = 'rgb(102 195 255 / 50%)';
  context.fillRect(0, 0, size.width, size.height);
  context.globalCompositeOperation = 'destination-over';
  cover(context, hidden, size);
};

export const hiddenOnly: Look = (context, { size, hidden }) => cover(context, hidden, size);

/** The photo with the strokes on top, through which it can be seen. */
export const marked: Look = (context, { size, photo, paintStrokes }) => {
  paintStrokes();
  context.globalCompositeOperation = 'destination-in';
  context.fillStyle = 'rgb(0 0 0 / 70%)';
  context.fillRect(0, 0, size.width, size.height);
  context.globalCompositeOperation = 'destination-over';
  cover(context, photo, size);
};
