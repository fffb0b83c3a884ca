import type { Size } from '../../platform/window';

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
