import type { Path } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import { clipped, sizeOf } from '../../../platform/rects';
import type { Rect, Size } from '../../../platform/window';
import type { PhotoPart } from './tool-job';

/** In whole pixels, so that what is cut out fits exactly where it was. */
function inPixels(rect: Rect, photo: Size): Rect {
  const { left, top, right, bottom } = clipped(rect, photo);
  return { left: Math.trunc(left), top: Math.trunc(top), right: Math.trunc(right), bottom: Math.trunc(bottom) };
}

/** Writes a part of a photo to a file of its own. */
export async function cutPart(photo: Path, { rect, rule }: PhotoPart, to: Path): Promise<Path> {
  const whole = await pictures.decode(photo);
  try {
    const part = inPixels(rect, whole);
    const { width, height } = sizeOf(part);
    const scale = Math.min(1, (rule.longest ?? Number.POSITIVE_INFINITY) / Math.max(width, height));
    const size = { width: Math.round(width * scale), height: Math.round(height * scale) };
    const cut = await pictures.draw(size, (canvas) =>
      canvas.drawImage(whole, part.left, part.top, width, height, 0, 0, size.width, size.height),
    );
    if (!(await pictures.writeJpeg(cut, to, rule.quality)))
      throw new Error('There is no place for a part of the photo.');
    return to;
  } finally {
    whole.close();
  }
}

/** Puts a picture where a part of the photo was, in the photo's own size, and writes both as one. */
export async function layPart(picture: Path, photo: Path, { rect, rule }: PhotoPart, to: Path): Promise<Size> {
  const opening = [pictures.decode(photo), pictures.decode(picture)] as const;
  try {
    const [whole, drawn] = await Promise.all(opening);
    const part = inPixels(rect, whole);
    const size = sizeOf(part);
    const melted = await pictures.draw(size, (canvas) => {
      canvas.drawImage(drawn, 0, 0, size.width, size.height);
      fadeEdges(canvas, part, whole, rule.edge);
    });
    const { width, height } = whole;
    const result = await pictures.draw({ width, height }, (canvas) => {
      canvas.drawImage(whole, 0, 0);
      canvas.drawImage(melted, part.left, part.top);
    });
    melted.close();
    if (!(await pictures.writeJpeg(result, to, 95))) throw new Error('There is no place for the result.');
    return { width, height };
  } finally {
    // Also the one of them that could be opened.
    for (const opened of opening) opened.then((bitmap) => bitmap.close()).catch(() => undefined);
  }
}

/** At the photo's own edges there is nothing to melt into. */
function fadeEdges(canvas: OffscreenCanvasRenderingContext2D, part: Rect, photo: Size, most: number): void {
  const { width, height } = sizeOf(part);
  canvas.globalCompositeOperation = 'destination-in';
  const sides = [
    { from: part.left, to: part.right, limit: photo.width, x: width, y: 0 },
    { from: part.top, to: part.bottom, limit: photo.height, x: 0, y: height },
  ];
  for (const { from, to, limit, x, y } of sides) {
    const length = to - from;
    const band = Math.min(0.1 * length, most) / length;
    if (!band) continue;
    const fade = canvas.createLinearGradient(0, 0, x, y);
    const steps = 8;
    for (let step = 0; step <= steps; step++) {
      const way = step / steps;
      // Slow at both ends of the band, or its borders would show.
      const shown = `rgb(0 0 0 / ${way * way * (3 - 2 * way)})`;
      if (from > 0) fade.addColorStop(band * way, shown);
      if (to < limit) fade.addColorStop(1 - band * way, shown);
    }
    if (from <= 0) fade.addColorStop(0, 'black');
    if (to >= limit) fade.addColorStop(1, 'black');
    canvas.fillStyle = fade;
    canvas.fillRect(0, 0, width, height);
  }
}
