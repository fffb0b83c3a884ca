import { clamp } from '../../common/numbers';
import { graphicsLosses } from '../../platform/graphics';
import type { Size } from '../../platform/window';
import { cover } from '../core/cover';
import type { Context } from '../strokes/line';

interface Layers {
  size: Size;
  photo: ImageBitmap;
  /** The other photo, which lies hidden below; it may have another size. */
  hidden: ImageBitmap;
  paintStrokes(): void;
}

/**
 * How a board's photos and strokes make one picture, on a canvas that is empty and counts in the photo's pixels. Photos are
 * opaque, so "source-atop" does what "source-in" would, which takes the browser longer.
 */
export type Look = (context: Context, layers: Layers) => void;

/** The hidden photo shows where strokes lie. */
export const touchedUp: Look = (context, { size, photo, hidden, paintStrokes }) => {
  paintStrokes();
  context.globalCompositeOperation = 'source-atop';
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

/** So dim that colours are left, but nothing to recognise. It takes a while, and is then kept for its board. */
export function veiled(blur: number): Look {
  let veil: { of: ImageBitmap; losses: number; picture: OffscreenCanvas } | undefined;
  return (context, { size, photo }) => {
    const losses = graphicsLosses.peek();
    if (veil?.of !== photo || veil.losses !== losses) {
      veil = { of: photo, losses, picture: blurred(photo, size, clamp(blur, 0, 48)) };
    }
    context.drawImage(veil.picture, 0, 0, size.width, size.height);
  };
}

/** At a fifth of the photo's size, or less: the same blur would leave too much of a large one. */
function blurred(photo: ImageBitmap, { width, height }: Size, blur: number): OffscreenCanvas {
  const scale = Math.min(0.2, 300 / Math.max(width, height));
  const picture = new OffscreenCanvas(Math.max(1, Math.trunc(width * scale)), Math.max(1, Math.trunc(height * scale)));
  const context = picture.getContext('2d') as OffscreenCanvasRenderingContext2D;
  const draw = (source: ImageBitmap | OffscreenCanvas) =>
    context.drawImage(source, 0, 0, picture.width, picture.height);
  // Under its edges, which a blur lets through.
  const ground = new OffscreenCanvas(4, 4);
  ground.getContext('2d')?.drawImage(photo, 0, 0, 4, 4);
  context.filter = `brightness(${221 / 255})`;
  draw(ground);
  context.filter += ` blur(${blur}px)`;
  draw(photo);
  return picture;
}

/** The strokes on the photo, which is dim beneath them. */
export const onDimmed: Look = (context, { size, photo, paintStrokes }) => {
  paintStrokes();
  context.globalCompositeOperation = 'destination-over';
  context.fillStyle = '#000000a0';
  context.fillRect(0, 0, size.width, size.height);
  cover(context, photo, size);
};

/** The photo with the strokes on top, through which it can be seen. */
export const marked: Look = (context, { size, photo, paintStrokes }) => {
  paintStrokes();
  context.globalCompositeOperation = 'source-atop';
  context.globalAlpha = 0.3;
  cover(context, photo, size);
  context.globalAlpha = 1;
  context.globalCompositeOperation = 'destination-over';
  cover(context, photo, size);
};
