import type { Off } from '../../common/scope';
import { wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { PaintedCanvas } from './painted-canvas';
import { readTouches, type TouchPoint } from './touches';
import {
  between,
  fitted,
  type Limits,
  moved,
  moveTime,
  type Pace,
  type Point,
  rectToPhoto,
  rectToView,
  settled,
  toPhoto,
  type View,
  zoomed,
} from './view';

/** What one finger does on a canvas, in the photo's pixels. Without it, it moves the picture. */
export interface Pen {
  start(at: TouchPoint): void;
  move(places: readonly TouchPoint[]): void;
  end(at: TouchPoint, isTap: boolean): void;
  /** The stroke was none: two fingers zoom, or the system took the touch away. */
  drop(): void;
}

export interface ZoomOptions {
  limits: Limits;
  pace: Pace;
  /** Draws in the photo's pixels; only the region is in need of it. */
  paint(context: CanvasRenderingContext2D, region: Rect): void;
  pen?: Pen;
}

/** A photo that two fingers zoom and move. It keeps its place while no canvas shows it. */
export class ZoomCanvas {
  #view: View = { x: 0, y: 0, scale: 1 };
  /** Where it is on its way to. */
  #goal: View | undefined;
  #photo: Size | undefined;
  #area: Size | undefined;
  #canvas: PaintedCanvas | undefined;
  /** Where the fingers were last; the picture settles around it. */
  #anchor: Point = { x: 0, y: 0 };

  constructor(private readonly options: ZoomOptions) {}

  get view(): View {
    return this.#view;
  }

  /** Where the picture rests, or will when it has settled. */
  get restingView(): View {
    if (this.#goal) return this.#goal;
    if (!this.#photo || !this.#area) return this.#view;
    return settled(this.#view, wholeOf(this.#photo), wholeOf(this.#area), this.options.limits, this.#anchor);
  }

  get photo(): Size | undefined {
    return this.#photo;
  }

  /** On the screen. */
  get area(): Size | undefined {
    return this.#area;
  }

  /** Shows a photo of this size from its beginning; one of the same size keeps its place. */
  setPhoto(photo: Size | undefined): void {
    const isSame = photo?.width === this.#photo?.width && photo?.height === this.#photo?.height;
    this.#photo = photo;
    if (!isSame) this.goHome();
    this.repaint();
  }

  goHome(): void {
    if (!this.#photo || !this.#area) return;
    this.#change(fitted(wholeOf(this.#photo), wholeOf(this.#area), this.options.limits.fills));
  }

  attach(element: HTMLCanvasElement): Off {
    const canvas = new PaintedCanvas(element, {
      paint: (context, region) => this.#paint(context, region),
      resized: (area) => this.#resized(area),
    });
    this.#canvas = canvas;
    let pen: Pen | undefined;
    const inPhoto = (at: TouchPoint): TouchPoint => ({ ...toPhoto(this.#view, at), time: at.time });
    let last: Point = { x: 0, y: 0 };
    const stop = readTouches(element, {
      start: (at) => {
        this.#change(this.#view);
        last = at;
        // Without a photo there is nothing to draw on, also when it comes under the resting finger.
        pen = this.#photo && this.options.pen;
        pen?.start(inPhoto(at));
      },
      move: (places) => {
        if (pen) return pen.move(places.map(inPhoto));
        if (this.options.pen) return;
        const to = places.at(-1) ?? last;
        this.#change(moved(this.#view, { x: to.x - last.x, y: to.y - last.y }));
        last = this.#anchor = to;
      },
      end: (at, isTap) => pen?.end(inPhoto(at), isTap),
      drop: () => pen?.drop(),
      pinch: ({ from, to, factor }) => {
        this.#anchor = to;
        this.#change(moved(zoomed(this.#view, factor, from), { x: to.x - from.x, y: to.y - from.y }));
      },
      rest: () => this.moveTo(this.restingView),
    });
    return () => {
      stop();
      this.#change(this.restingView);
      canvas.dispose();
      if (this.#canvas === canvas) this.#canvas = undefined;
    };
  }

  /** Goes on showing what it shows; the picture has gone. */
  freeze(): void {
    this.#canvas?.freeze();
  }

  /** Goes there in a short while, or at once when that is near. */
  moveTo(to: View): void {
    const from = this.#view;
    const time = moveTime(from, to, this.options.pace);
    if (!time || !this.#canvas) {
      this.#change(to);
      return;
    }
    this.#goal = to;
    this.#canvas.animate(time, (part) => {
      this.#view = between(from, to, part);
      if (part === 1) this.#goal = undefined;
    });
  }

  /** Draws anew what has changed: a region in the photo's pixels, or all. */
  repaint(region?: Rect): void {
    this.#canvas?.repaint(region && rectToView(this.#view, region));
  }

  #change(view: View): void {
    this.#canvas?.stopMoving();
    this.#goal = undefined;
    this.#view = view;
    this.repaint();
  }

  #resized(area: Size): void {
    const isSame = this.#area && Math.hypot(area.width - this.#area.width, area.height - this.#area.height) < 1;
    this.#area = area;
    if (!isSame) this.goHome();
  }

  #paint(context: CanvasRenderingContext2D, region: Rect): void {
    if (!this.#photo) return;
    const { x, y, scale } = this.#view;
    context.translate(x, y);
    context.scale(scale, scale);
    this.options.paint(context, rectToPhoto(this.#view, region));
  }
}
