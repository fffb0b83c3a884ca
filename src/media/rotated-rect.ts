import type { Size } from '../platform/window';

/** A rectangle of a picture, turned around its middle by an angle in radians. */
export interface RotatedRect {
  center: { x: number; y: number };
  size: Size;
  angle: number;
}

/** Fills a turned rectangle of the canvas with a picture. */
export function drawRotated(
  canvas: OffscreenCanvasRenderingContext2D,
  picture: ImageBitmap,
  { center, size: { width, height }, angle }: RotatedRect,
): void {
  canvas.save();
  canvas.translate(center.x, center.y);
  canvas.rotate(angle);
  canvas.drawImage(picture, -width / 2, -height / 2, width, height);
  canvas.restore();
}
