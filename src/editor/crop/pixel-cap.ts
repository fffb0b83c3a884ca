import { until } from '../../common/signals';
import { sizeOf } from '../../platform/rects';
import type { Size } from '../../platform/window';
import type { ImageEditor } from './image-editor';

/** 1280 x 720. */
const mostPixels = 921_600;

/** The largest size of the same shape that has no more pixels than a small film; a little below it, by halving steps. */
export function fitUnderPixelCap({ width, height }: Size): Size {
  const ratio = height / width;
  let [low, high] = [0, width];
  while (high - low >= 1) {
    const middle = low + (high - low) / 2;
    if (middle * middle * ratio <= mostPixels) low = middle;
    else high = middle;
  }
  // A picture has a pixel at least.
  return { width: Math.max(1, low), height: Math.max(1, low * ratio) };
}

/** For a drawing, the longer side of a cut has as many pixels as this. */
const leastSide = 384;

/** The size in which a cut of any shape is handed to the backend; nothing when its own will do. */
export function sizeOfFreeCut({ width, height }: Size): Size | undefined {
  if (width * height > mostPixels) return fitUnderPixelCap({ width, height });
  const factor = leastSide / Math.max(width, height);
  return factor > 1 ? { width: width * factor, height: height * factor } : undefined;
}

/** What is kept of a photo, in that size. Nothing when it is all of the photo, whose own file will do. */
export async function drawFreeCut(editor: ImageEditor): Promise<ImageBitmap | undefined> {
  await until(editor.photo, ({ kind }) => kind !== 'loading');
  const part = editor.editorCropRect();
  const size = part && sizeOfFreeCut(sizeOf(part));
  return part && !size && !editor.editorHasCrop() ? undefined : editor.exportEditorImage(size);
}
