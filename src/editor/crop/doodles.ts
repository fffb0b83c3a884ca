import { graphicsLosses } from '../../platform/graphics';
import { wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { around, type Point } from '../core/view';
import { type Context, traceLine } from '../strokes/line';

/** A line drawn by hand, in the photo's pixels. */
export interface Doodle {
  readonly width: number;
  readonly points: readonly Point[];
}

/** Draws the parts of a line that a region touches. */
function drawDoodle(context: Context, { width, points }: Doodle, region: Rect): void {
  context.strokeStyle = 'white';
  context.lineWidth = width;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.beginPath();
  traceLine(context, points, region, width);
  context.stroke();
}

/** The doodles on a photo. Finished ones are kept as a picture too, so that a hundred cost no more than one. */
export class Doodles {
  #finished: Doodle[] = [];
  #current: { width: number; points: Point[] } | undefined;
  #layer: OffscreenCanvas | undefined;
  #losses = graphicsLosses.peek();

  constructor(
    private readonly photo: Size,
    /** Of the picture of all finished ones: as many pixels as the photo has on the screen. */
    private readonly layerSize: Size,
  ) {}

  get all(): readonly Doodle[] {
    return this.#finished;
  }

  start(at: Point, width: number): void {
    this.#current = { width, points: [at] };
  }

  /** Gives the region that has changed. Places that lie closer together than the least step are left out. */
  extend(places: readonly Point[], leastStep: number): Rect | undefined {
    if (!this.#current) return undefined;
    const { points, width } = this.#current;
    const old = points.length;
    for (const { x, y } of places) {
      const last = points.at(-1) as Point;
      if (Math.hypot(x - last.x, y - last.y) > leastStep) points.push({ x, y });
    }
    return points.length > old ? around(points.slice(Math.max(0, old - 2)), width) : undefined;
  }

  end(): void {
    if (!this.#current) return;
    this.#finished = [...this.#finished, this.#current];
    this.#drawOnLayer(this.#current);
    this.#current = undefined;
  }

  drop(): void {
    this.#current = undefined;
  }

  /** Takes the newest one back; gives how many are left. */
  undo(): number {
    this.restore(this.#finished.slice(0, -1));
    return this.#finished.length;
  }

  restore(doodles: readonly Doodle[]): void {
    this.#losses = graphicsLosses.peek();
    this.#finished = [...doodles];
    this.#layer = undefined;
    for (const doodle of doodles) this.#drawOnLayer(doodle);
  }

  /** For the screen. */
  paint(context: Context, region: Rect): void {
    if (this.#losses !== graphicsLosses.peek()) this.restore(this.#finished);
    if (this.#layer) context.drawImage(this.#layer, 0, 0, this.photo.width, this.photo.height);
    if (this.#current) drawDoodle(context, this.#current, region);
  }

  /** For a saved picture, where each line is as sharp as the photo. */
  paintSharp(context: Context): void {
    for (const doodle of this.#finished) drawDoodle(context, doodle, wholeOf(this.photo));
  }

  #drawOnLayer(doodle: Doodle): void {
    this.#layer ??= new OffscreenCanvas(this.layerSize.width, this.layerSize.height);
    const context = this.#layer.getContext('2d') as OffscreenCanvasRenderingContext2D;
    context.setTransform(
      this.layerSize.width / this.photo.width,
      0,
      0,
      this.layerSize.height / this.photo.height,
      0,
      0,
    );
    drawDoodle(context, doodle, wholeOf(this.photo));
  }
}
