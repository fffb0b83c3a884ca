import { clipped, grownBy, wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { type Context, traceLine } from './line';
import type { Brush, Stroke } from './stroke';

/** How far a soft edge runs out, beside the line's width. */
const softness = 0.25;
/** The same in pixels of the line's own picture. An edge as soft as that loses nothing when it is enlarged. */
const blur = 4;
const reach = 3 * blur;

function newContext({ width, height }: Size): OffscreenCanvasRenderingContext2D {
  const canvas = new OffscreenCanvas(Math.max(1, width), Math.max(1, height));
  return canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
}

/**
 * A line whose edge runs out softly, kept as a picture just as fine as the edge needs: it is the same on every canvas,
 * costs little to blur, and a growing line blurs its newest piece only.
 */
export class SoftLine {
  /** So many of its pixels to one of the photo. */
  readonly #scale: number;
  /** In its own pixels, counted from the photo's corner. */
  readonly #place: Rect;
  readonly #sharp: OffscreenCanvasRenderingContext2D;
  readonly #soft: OffscreenCanvasRenderingContext2D;

  /** It shows within the room only, in the photo's pixels. */
  constructor(
    private readonly brush: Brush,
    color: string,
    room: Rect,
  ) {
    this.#scale = blur / (softness * brush.width);
    this.#place = this.#toOwn(room, reach);
    const { left, top, right, bottom } = this.#place;
    const size = { width: right - left, height: bottom - top };
    this.#sharp = newContext(size);
    this.#soft = newContext(size);
    this.#sharp.strokeStyle = color;
    this.#sharp.lineWidth = brush.width;
    this.#sharp.lineCap = this.#sharp.lineJoin = 'round';
    this.#soft.filter = `blur(${blur}px)`;
  }

  /** The whole line, as far as it lies on the photo. */
  static of(stroke: Stroke, color: string, bounds: Rect, photo: Size): SoftLine {
    const line = new SoftLine(stroke.brush, color, clipped(bounds, photo));
    line.update(stroke, wholeOf(photo));
    return line;
  }

  /** How far the paint lies from the middle of the line. */
  static reach({ width }: Brush): number {
    return width * (0.5 + (softness * reach) / blur);
  }

  /** Draws the line anew within the region. */
  update({ points }: Stroke, region: Rect): void {
    const { left, top } = this.#place;
    const area = clipped(this.#shifted(this.#toOwn(region, 0)), this.#soft.canvas);
    const source = clipped(grownBy(area, reach), this.#soft.canvas);
    const [width, height] = [source.right - source.left, source.bottom - source.top];
    if (area.right <= area.left || area.bottom <= area.top) return;

    within(this.#sharp, source, () => {
      this.#sharp.setTransform(this.#scale, 0, 0, this.#scale, -left, -top);
      const seen = grownBy(region, (2 * reach) / this.#scale);
      this.#sharp.beginPath();
      traceLine(this.#sharp, points, seen, this.brush.width);
      this.#sharp.stroke();
    });
    within(this.#soft, area, () => {
      const { canvas } = this.#sharp;
      this.#soft.drawImage(canvas, source.left, source.top, width, height, source.left, source.top, width, height);
    });
  }

  /** On a canvas that counts in the photo's pixels. */
  paint(context: Context): void {
    const { left, top } = this.#place;
    const { width, height } = this.#soft.canvas;
    const scale = 1 / this.#scale;
    context.drawImage(this.#soft.canvas, left * scale, top * scale, width * scale, height * scale);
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

/** Empties an area and draws there only. */
function within(context: OffscreenCanvasRenderingContext2D, area: Rect, draw: () => void): void {
  const { left, top, right, bottom } = area;
  context.save();
  context.beginPath();
  context.rect(left, top, right - left, bottom - top);
  context.clip();
  context.clearRect(left, top, right - left, bottom - top);
  draw();
  context.restore();
}
