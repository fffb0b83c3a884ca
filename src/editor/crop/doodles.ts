import { graphicsLosses } from '../../platform/graphics';
import type { Rect, Size } from '../../platform/window';
import type { Point } from '../core/view';
import { type Context, traceLine } from '../strokes/line';

/** A line drawn by hand, in the photo's pixels. */
export interface Doodle {
  readonly width: number;
  readonly points: readonly Point[];
}

const everywhere: Rect = { left: -Infinity, top: -Infinity, right: Infinity, bottom: Infinity };

function drawDoodle(context: Context, { width, points }: Doodle): void {
  context.strokeStyle = 'white';
  context.lineWidth = width;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.beginPath();
  traceLine(context, points, everywhere, width);
  context.stroke();
}

/** The same line as a path of SVG. */
function pathOf({ width, points }: Doodle): string {
  let path = '';
  const add = (command: string, ...places: number[]) => {
    path += command + places.map((place) => place.toFixed(2)).join(' ');
  };
  const writer = {
    moveTo: (x: number, y: number) => add('M', x, y),
    lineTo: (x: number, y: number) => add('L', x, y),
    quadraticCurveTo: (...places: [number, number, number, number]) => add('Q', ...places),
  };
  traceLine(writer, points, everywhere, width);
  return path;
}

/** The doodles on a photo. Finished ones are kept as a picture too, so that a hundred cost no more than one. */
export class Doodles {
  #finished: Doodle[] = [];
  #picture: ImageBitmap | undefined;
  #current: { width: number; points: Point[] } | undefined;
  #losses = graphicsLosses.peek();

  constructor(
    private readonly photo: Size,
    /** Of the picture of all finished ones: as many pixels as the photo has on the screen. */
    private readonly pictureSize: Size,
  ) {}

  get all(): readonly Doodle[] {
    return this.#finished;
  }

  /** All finished ones, for the screen. */
  get picture(): ImageBitmap | undefined {
    if (this.#losses !== graphicsLosses.peek()) this.restore(this.#finished);
    return this.#picture;
  }

  /** The one that is not finished, as a path of SVG. */
  get current(): { path: string; width: number } | undefined {
    return this.#current && { path: pathOf(this.#current), width: this.#current.width };
  }

  start(at: Point, width: number): void {
    this.#current = { width, points: [at] };
  }

  /** Places that lie closer together than the least step are left out. */
  extend(places: readonly Point[], leastStep: number): void {
    if (!this.#current) return;
    const { points } = this.#current;
    for (const { x, y } of places) {
      const last = points.at(-1) as Point;
      if (Math.hypot(x - last.x, y - last.y) > leastStep) points.push({ x, y });
    }
  }

  end(): void {
    if (!this.#current) return;
    this.#finished = [...this.#finished, this.#current];
    this.#draw([this.#current]);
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
    this.dispose();
    if (doodles.length) this.#draw(doodles);
  }

  /** For a saved picture, where each line is as sharp as the photo. */
  paintSharp(context: Context): void {
    for (const doodle of this.#finished) drawDoodle(context, doodle);
  }

  dispose(): void {
    this.#picture?.close();
    this.#picture = undefined;
  }

  /** Adds them to the picture. */
  #draw(doodles: readonly Doodle[]): void {
    const { width, height } = this.pictureSize;
    const canvas = new OffscreenCanvas(width, height);
    const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
    if (this.#picture) context.drawImage(this.#picture, 0, 0);
    context.scale(width / this.photo.width, height / this.photo.height);
    for (const doodle of doodles) drawDoodle(context, doodle);
    this.dispose();
    this.#picture = canvas.transferToImageBitmap();
  }
}
