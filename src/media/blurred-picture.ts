import { clamp } from '../common/numbers';
import { pictures, type Source } from '../platform/pictures';
import type { Size } from '../platform/window';

interface Blur {
  /** How much smaller the result is, such as 0.2. */
  scale: number;
  strength: number;
  /** 0 to 255; less is darker. */
  gray: number;
}

function smallSize({ width, height }: Size, scale: number): Size {
  if (height < width) {
    const small = clamp(Math.trunc(height * scale), 32, 240);
    return { width: Math.trunc((width / height) * small), height: small };
  }
  const small = clamp(Math.trunc(width * scale), 32, 240);
  return { width: small, height: Math.trunc((height / width) * small) };
}

/** From where to where each part of a side goes. The outermost pixels fill the margins, so that no edge fades. */
const withMargins = (from: number, to: number, margin: number) =>
  [
    [0, 1, 0, margin],
    [0, from, margin, to],
    [from - 1, 1, margin + to, margin],
  ] as const;

/** A small and blurred copy of a picture, to lie behind something. Whoever gets it closes it. */
export async function blurredPicture(source: Source, { scale, strength, gray }: Blur): Promise<ImageBitmap> {
  const whole = await pictures.size(source);
  const size = smallSize(whole, scale);
  const blur = clamp(strength * 0.2 + strength * (size.width / whole.width / scale) * 0.8, 0, 36);
  const picture = await pictures.decode(source, size);
  const margin = Math.ceil(blur * 3);
  const columns = withMargins(picture.width, size.width, margin);
  const rows = withMargins(picture.height, size.height, margin);
  const around = { width: size.width + 2 * margin, height: size.height + 2 * margin };
  const wide = await pictures.draw(around, (canvas) => {
    for (const [left, width, toLeft, toWidth] of columns) {
      for (const [top, height, toTop, toHeight] of rows) {
        canvas.drawImage(picture, left, top, width, height, toLeft, toTop, toWidth, toHeight);
      }
    }
  });
  try {
    return await pictures.draw(size, (canvas) => {
      canvas.filter = `blur(${blur}px)`;
      canvas.drawImage(wide, -margin, -margin);
      canvas.filter = 'none';
      canvas.globalCompositeOperation = 'multiply';
      canvas.fillStyle = `rgb(${gray} ${gray} ${gray})`;
      canvas.fillRect(0, 0, size.width, size.height);
    });
  } finally {
    picture.close();
    wide.close();
  }
}

/** The same as a file, for what many places show. */
export async function blurredFile(source: Source, blur: Blur): Promise<Blob> {
  const copy = await blurredPicture(source, blur);
  const canvas = new OffscreenCanvas(copy.width, copy.height);
  // The canvas takes the picture over, so there is nothing left to close.
  canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(copy);
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
}
