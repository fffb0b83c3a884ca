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

/** So many points are one path, for the browser takes longer to draw a long one anew. */
const pathLength = 100;

/** A part of the same line as a path of SVG, for the screen. */
function pathFrom(points: readonly Point[], start: number): string {
  const last = points.length - 1;
  const at = (index: number) => points[Math.max(0, index)] as Point;
  const word = ({ x, y }: Point) => `${x.toFixed(2)} ${y.toFixed(2)}`;
  const middle = (index: number) => {
    const [a, b] = [at(index - 1), at(index)];
    return word({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
  };
  let path = `M${middle(start - 1)}`;
  for (let index = start; index <= Math.min(last, start + pathLength - 1); index++) {
    path += `Q${word(at(index - 1))} ${index === last ? word(at(index)) : middle(index)}`;
  }
  return path;
}

/** The doodles on a photo. Finished ones are kept as a picture too, so that a hundred cost no more than one. */
export class Doodles {
  #finished: Doodle[] = [];
  #picture: ImageBitmap | undefined;
  #current: { width: number; points: Point[] } | undefined;
  /** The parts of the current one that won't change any more. */
  #settled: string[] = [];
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

  /** The one that is not finished, as paths of SVG. */
  get current(): { paths: readonly string[]; width: number } | undefined {
    if (!this.#current) return undefined;
    const { points, width } = this.#current;
    const settled = Math.floor((points.length - 1) / pathLength);
    while (this.#settled.length < settled) this.#settled.push(pathFrom(points, this.#settled.length * pathLength));
    return { paths: [...this.#settled, pathFrom(points, settled * pathLength)], width };
  }

  start(at: Point, width: number): void {
    this.#current = { width, points: [at] };
    this.#settled = [];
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
