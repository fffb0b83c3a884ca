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
  const [whole, drawn] = await Promise.all([pictures.size(photo), pictures.decode(picture)]);
  const part = inPixels(rect, whole);
  const size = sizeOf(part);
  const melted = await pictures.draw(size, (canvas) => {
    canvas.drawImage(drawn, 0, 0, size.width, size.height);
    fadeEdges(canvas, part, whole, rule.edge);
  });
  drawn.close();
  const isWritten = await pictures.writeWith(photo, melted, part, to, 95);
  if (!isWritten) throw new Error('There is no place for the result.');
  return whole;
}

/** At the photo's own edges there is nothing to melt into. */
function fadeEdges(canvas: OffscreenCanvasRenderingContext2D, part: Rect, photo: Size, most: number): void {
  if (!most) return;
  const { width, height } = sizeOf(part);
  const [x, y] = [Math.min(0.1 * width, most), Math.min(0.1 * height, most)];
  /** From an edge to where all of the part shows. */
  const ways: (false | [fromX: number, fromY: number, toX: number, toY: number])[] = [
    part.left > 0 && [0, 0, x, 0],
    part.right < photo.width && [width, 0, width - x, 0],
    part.top > 0 && [0, 0, 0, y],
    part.bottom < photo.height && [0, height, 0, height - y],
  ];
  canvas.globalCompositeOperation = 'destination-out';
  for (const way of ways) {
    if (!way) continue;
    const fade = canvas.createLinearGradient(...way);
    const steps = 8;
    for (let step = 0; step <= steps; step++) {
      const share = step / steps;
      // Slow at both ends of the band, or its borders would show.
      fade.addColorStop(share, `rgb(0 0 0 / ${1 - share * share * (3 - 2 * share)})`);
    }
    canvas.fillStyle = fade;
    const [fromX, fromY, toX, toY] = way;
    canvas.fillRect(
      Math.min(fromX, toX),
      Math.min(fromY, toY),
      Math.abs(toX - fromX) || width,
      Math.abs(toY - fromY) || height,
    );
  }
}
