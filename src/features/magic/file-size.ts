import type { Size } from '../../platform/window';

const mostPixels = 560_000;
const mostSide = 1024;
/** Of both sides: they are multiples of it. */
const step = 8;

/** How large a cut photo and its mask are sent. */
export function capExportSize({ width, height }: Size): Size {
  let [low, high] = [0, Math.min(mostSide / width, mostSide / height)];
  if (width * height <= mostPixels && high >= 1) low = 1;
  else {
    while ((high - low) * Math.max(width, height) > 1) {
      const scale = (low + high) / 2;
      if (Math.trunc(width * scale) * Math.trunc(height * scale) > mostPixels) high = scale;
      else low = scale;
    }
  }
  const whole = (side: number) => Math.max(step, Math.trunc((side * low) / step) * step);
  return { width: whole(width), height: whole(height) };
}
