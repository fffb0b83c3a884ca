import { clipped, grownBy, wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { type Context, traceLine } from './line';
import type { Brush, Stroke } from './stroke';

/** How far a soft edge runs out, beside the line's width. */
const softness = 0.25;
/** The same in pixels of the line's own picture. An edge as soft as that loses nothing when it is enlarged. */
const blur = 4;
const reach = 3 * blur;

/**
 * A line whose edge runs out softly, kept as a picture just as fine as the edge needs: it is the same on every canvas,
 * costs little to blur, and a growing line blurs its newest piece only.
 */
export class SoftLine {
  /** So many of its pixels to one of the photo. */
  readonly #scale: number;
  /** In its own pixels, counted from the photo's corner. */
  readonly #place: Rect;
  readonly #context: OffscreenCanvasRenderingContext2D;

  /** It shows within the room only, in the photo's pixels. */
  constructor(
    private readonly brush: Brush,
    color: string,
    room: Rect,
  ) {
    this.#scale = SoftLine.scale(brush);
    this.#place = this.#toOwn(room, reach);
    const { left, top, right, bottom } = this.#place;
    const canvas = new OffscreenCanvas(Math.max(1, right - left), Math.max(1, bottom - top));
    this.#context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
    this.#context.strokeStyle = color;
    this.#context.lineWidth = brush.width;
    this.#context.lineCap = this.#context.lineJoin = 'round';
    this.#context.filter = `blur(${blur}px)`;
  }

  /** The whole line, as far as it lies on the photo. */
  static of(stroke: Stroke, color: string, bounds: Rect, photo: Size): SoftLine {
    const line = new SoftLine(stroke.brush, color, clipped(bounds, photo));
    line.update(stroke, wholeOf(photo));
    return line;
  }

  /** How many pixels a picture needs for each one of the photo, so that the line's edge is as soft there. */
  static scale({ width }: Brush): number {
    return blur / (softness * width);
  }

  /** How far the paint lies from the middle of the line. */
  static reach({ width }: Brush): number {
    return width * (0.5 + (softness * reach) / blur);
  }

  /** Draws the line anew within the region. */
  update({ points }: Stroke, region: Rect): void {
    const context = this.#context;
    const { left, top } = this.#place;
    const area = clipped(this.#shifted(this.#toOwn(region, 0)), context.canvas);
    const [width, height] = [area.right - area.left, area.bottom - area.top];
    if (width <= 0 || height <= 0) return;
    context.save();
    context.beginPath();
    context.rect(area.left, area.top, width, height);
    context.clip();
    context.clearRect(area.left, area.top, width, height);
    context.setTransform(this.#scale, 0, 0, this.#scale, -left, -top);
    context.beginPath();
    traceLine(context, points, grownBy(region, (2 * reach) / this.#scale), this.brush.width);
    context.stroke();
    context.restore();
  }

  /** On a canvas that counts in the photo's pixels. */
  paint(context: Context): void {
    const { left, top } = this.#place;
    const { canvas } = this.#context;
    const scale = 1 / this.#scale;
    context.drawImage(canvas, left * scale, top * scale, canvas.width * scale, canvas.height * scale);
  }

  #toOwn({ left, top, right, bottom }: Rect, margin: number): Rect {
    return {
      left: Math.floor(left * this.#scale) - margin,
      top: Math.floor(top * this.#scale) - margin,
      right: Math.ceil(right * this.#scale) + margin,
      bottom: Math.ceil(bottom * this.#scale) + margin,
    };
  }

  #shifted({ left, top, right, bottom }: Rect): Rect {
    const { left: x, top: y } = this.#place;
    return { left: left - x, top: top - y, right: right - x, bottom: bottom - y };
  }
}
