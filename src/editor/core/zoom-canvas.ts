import type { Off } from '../../common/scope';
import { wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { PaintedCanvas } from './painted-canvas';
import { PhotoLayers } from './photo-layers';
import type { Sheet } from './sheets';
import { readTouches, type TouchPoint, type TouchReactions } from './touches';
import {
  between,
  carriedOver,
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

interface Painted {
  /** Draws in the photo's pixels; only the region is in need of it. */
  paint(context: CanvasRenderingContext2D, region: Rect): void;
}

/** For a photo that is only moved. A finger that changes the picture itself needs a painted one. */
interface Layered {
  /** What shows while this region of the photo is seen; the last one is on top. */
  sheets(seen: Rect): readonly Sheet[];
  /** Lies on them, in pixels of the screen. */
  above?: SVGElement;
}

export type ZoomOptions = {
  limits: Limits;
  pace: Pace;
  pen?: Pen;
  /** Where a photo begins, if not as a whole. */
  home?(photo: Size, area: Size): View;
} & (Painted | Layered);

/** A photo that two fingers zoom and move. It keeps its place while no canvas shows it. */
export class ZoomCanvas {
  #view: View = { x: 0, y: 0, scale: 1 };
  /** Where it is on its way to. */
  #goal: View | undefined;
  #photo: Size | undefined;
  /** What is seen of it, as if there were no more. */
  #part: Rect | undefined;
  #area: Size | undefined;
  #canvas: PaintedCanvas | PhotoLayers | undefined;
  /** Where the fingers were last; the picture settles around it. */
  #anchor: Point = { x: 0, y: 0 };

  /** Where the one finger was last. */
  #finger: Point = { x: 0, y: 0 };
  /** What it draws with; nothing when it came down before the photo was there. */
  #pen: Pen | undefined;

  readonly touches: Required<TouchReactions> = {
    start: (at) => {
      if (this.#goal) this.#change(this.#view);
      this.#finger = at;
      this.#pen = this.#photo && this.options.pen;
      this.#pen?.start(this.#inPhoto(at));
    },
    move: (places, to) => {
      if (this.options.pen) return this.#pen?.move(places.map((at) => this.#inPhoto(at)));
      this.#change(moved(this.#view, { x: to.x - this.#finger.x, y: to.y - this.#finger.y }));
      this.#finger = this.#anchor = to;
    },
    end: (at, isTap) => this.#pen?.end(this.#inPhoto(at), isTap),
    drop: () => this.#pen?.drop(),
    pinch: ({ from, to, factor }) => {
      this.#anchor = to;
      this.#change(moved(zoomed(this.#view, factor, from), { x: to.x - from.x, y: to.y - from.y }));
    },
    rest: () => {
      // A tap may have sent it somewhere.
      if (!this.#goal) this.moveTo(this.restingView);
    },
  };

  constructor(private readonly options: ZoomOptions) {}

  get view(): View {
    return this.#view;
  }

  /** Where the picture rests, or will when it has settled. */
  get restingView(): View {
    if (this.#goal) return this.#goal;
    if (!this.#part || !this.#area) return this.#view;
    return settled(this.#view, this.#part, wholeOf(this.#area), this.options.limits, this.#anchor);
  }

  get photo(): Size | undefined {
    return this.#photo;
  }

  get part(): Rect | undefined {
    return this.#part;
  }

  get isMoving(): boolean {
    return this.#goal !== undefined;
  }

  /** At which all of the photo shows, as large as it can. */
  get homeScale(): number {
    if (!this.#part || !this.#area) return this.#view.scale;
    return fitted(this.#part, wholeOf(this.#area), this.options.limits.fills).scale;
  }

  get isHome(): boolean {
    return this.restingView.scale < this.homeScale * 1.001;
  }

  /** On the screen. */
  get area(): Size | undefined {
    return this.#area;
  }

  /** Shows a photo of this size from its beginning; one of the same shape takes the place of the one before. */
  setPhoto(photo: Size | undefined): void {
    const before = this.#photo;
    const { x, y, scale } = this.restingView;
    this.#photo = photo;
    this.#part = photo && wholeOf(photo);
    if (!photo || !before || Math.abs(photo.width / photo.height - before.width / before.height) >= 0.01) this.goHome();
    else if (photo.width !== before.width) this.#change({ x, y, scale: (scale * before.width) / photo.width });
    this.repaint();
  }

  showPart(part: Rect): void {
    this.#part = part;
    this.goHome();
  }

  goHome(): void {
    if (!this.#photo || !this.#part || !this.#area) return;
    const { home, limits } = this.options;
    const whole = fitted(this.#part, wholeOf(this.#area), limits.fills);
    this.#change(home?.(this.#photo, this.#area) ?? whole);
  }

  /** Shows the middle of the photo, so many times as large as at home. */
  zoomIn(factor: number): void {
    if (!this.#part || !this.#area) return;
    const area = wholeOf(this.#area);
    const home = fitted(this.#part, area, this.options.limits.fills);
    this.moveTo(zoomed(home, factor, { x: area.right / 2, y: area.bottom / 2 }));
  }

  attach(element: HTMLCanvasElement): Off {
    const leave = this.show(element);
    const stop = readTouches(element, this.touches);
    return () => {
      stop();
      leave();
    };
  }

  /** Draws on a canvas whose touches another one reads. */
  show(element: HTMLCanvasElement): Off {
    const canvas = this.#open(element);
    this.#canvas = canvas;
    return () => {
      this.#change(this.restingView);
      canvas.dispose();
      if (this.#canvas === canvas) this.#canvas = undefined;
    };
  }

  /** Goes on showing what it shows; the picture has gone. */
  freeze(): void {
    this.#canvas?.freeze();
  }

  /** Moves it as far as its edges allow, and gives how far it went to the side. */
  slide(by: Point): number {
    if (!this.#photo) return 0;
    const from = this.#view;
    this.#change(moved(from, by));
    this.#change(this.restingView);
    return this.#view.x - from.x;
  }

  /** Goes there in a short while, or at once when that is near. */
  moveTo(to: View, time = moveTime(this.#view, to, this.options.pace)): void {
    const from = this.#view;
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

  /**
   * Draws once more what lies around a place on the screen: larger, in a square on another canvas. Copying it from this one
   * would cost a copy of all its pixels with every frame.
   */
  magnify(context: CanvasRenderingContext2D, place: Point, side: number, factor: number): void {
    const view = moved(zoomed(this.#view, factor, place), { x: side / 2 - place.x, y: side / 2 - place.y });
    this.#paint(context, wholeOf({ width: side, height: side }), view);
  }

  #open(element: HTMLCanvasElement): PaintedCanvas | PhotoLayers {
    const { options } = this;
    const resized = (area: Size) => this.#resized(area);
    if ('paint' in options) {
      return new PaintedCanvas(element, { resized, paint: (context, region) => this.#paint(context, region) });
    }
    return new PhotoLayers(element, {
      resized,
      view: () => this.#view,
      sheets: () => (this.#area ? options.sheets(rectToPhoto(this.#view, wholeOf(this.#area))) : []),
      above: options.above,
    });
  }

  #inPhoto(at: TouchPoint): TouchPoint {
    return { ...toPhoto(this.#view, at), time: at.time };
  }

  #change(view: View): void {
    this.#canvas?.stopMoving();
    this.#goal = undefined;
    this.#view = view;
    this.repaint();
  }

  #resized(area: Size): void {
    const before = this.#area;
    if (before && Math.hypot(area.width - before.width, area.height - before.height) < 1) return;
    const last = this.restingView;
    this.#area = area;
    if (!before || !this.#part) this.goHome();
    else this.#change(carriedOver(last, this.#part, wholeOf(before), wholeOf(area), this.options.limits));
  }

  #paint(context: CanvasRenderingContext2D, region: Rect, view = this.#view): void {
    if (!this.#photo || !('paint' in this.options)) return;
    const { x, y, scale } = view;
    context.translate(x, y);
    context.scale(scale, scale);
    this.options.paint(context, rectToPhoto(view, region));
  }
}
