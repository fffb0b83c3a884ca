import { systemClock } from '../../common/clock';
import type { Off } from '../../common/scope';
import { graphicsLosses, watchGraphics } from '../../platform/graphics';
import { hostWindow, type Rect, type Size } from '../../platform/window';
import { Frames } from './frames';

export interface Painting {
  /** Draws in pixels of the screen. All that lies outside the region is kept as it is. */
  paint(context: CanvasRenderingContext2D, region: Rect): void;
  /** The canvas has got its first size, or another one. */
  resized?(size: Size): void;
}

const union = (a: Rect, b: Rect): Rect => ({
  left: Math.min(a.left, b.left),
  top: Math.min(a.top, b.top),
  right: Math.max(a.right, b.right),
  bottom: Math.max(a.bottom, b.bottom),
});

/** A frame of the screen has little more, in milliseconds. */
const frameTime = 12;
/** So long after its last move a picture rests. */
const restTime = 100;
/** Pixels for each one of the layout, while a slow device moves the picture. */
const movingRatio = 1.5;

/** Who draws on an element, or did last. */
const painters = new WeakMap<HTMLCanvasElement, PaintedCanvas>();

/** A canvas that draws itself: once a frame at most, sharp on every screen, and only where something has changed. */
export class PaintedCanvas {
  readonly #context: CanvasRenderingContext2D;
  readonly #observer: ResizeObserver;
  readonly #stopWatching: Off;
  /** The element may be drawn on by another one next. */
  readonly #end = new AbortController();
  readonly #frames: Frames;
  #size: Size = { width: 0, height: 0 };
  #sharpSize: Size = { width: 0, height: 0 };
  #dirty: Rect | undefined;
  /** To draw all of it with all its pixels takes longer than a frame has. */
  #isSlow = false;
  #lastWhole = 0;
  #forgetRest = () => {};

  constructor(
    readonly element: HTMLCanvasElement,
    private readonly painting: Painting,
  ) {
    painters.set(element, this);
    this.#context = element.getContext('2d') as CanvasRenderingContext2D;
    this.#frames = new Frames(element, () => {
      this.#keepPace();
      this.#paint();
    });
    this.#observer = new ResizeObserver(([entry]) => entry && this.#resize(entry));
    this.#observer.observe(element, { box: 'device-pixel-content-box' });
    watchGraphics();
    this.#stopWatching = graphicsLosses.subscribe(() => this.repaint());
    element.addEventListener('contextrestored', () => this.repaint(), { signal: this.#end.signal });
  }

  /** On the screen; nothing until the canvas has been laid out. */
  get size(): Size {
    return this.#size;
  }

  /** Draws anew with the next frame: the region, or all. */
  repaint(region: Rect = { left: 0, top: 0, right: this.#size.width, bottom: this.#size.height }): void {
    this.#dirty = this.#dirty ? union(this.#dirty, region) : region;
    this.#frames.ask();
  }

  /** Runs `step` with each frame, from just above 0 to 1; it takes the place of one that still runs. */
  animate(ms: number, step: (part: number) => void): void {
    this.#frames.animate(ms, (part) => {
      step(part);
      this.repaint();
    });
  }

  /** Leaves everything where it is. */
  stopMoving(): void {
    this.#frames.stopMoving();
  }

  /** Goes on showing what it shows, and asks its painting for nothing more. */
  freeze(): void {
    this.#frames.freeze();
    this.#observer.disconnect();
    this.#stopWatching();
    this.#end.abort();
    this.#forgetRest();
  }

  dispose(): void {
    this.freeze();
    // Gives its memory back, unless another one goes on with it: new memory would take that longer than to draw.
    queueMicrotask(() => {
      if (painters.get(this.element) === this) this.element.width = this.element.height = 0;
    });
  }

  /** Where there are too many pixels to draw with each frame, a picture that moves has fewer of them until it rests. */
  #keepPace(): void {
    const { width, height } = this.#size;
    const dirty = this.#dirty;
    if (!dirty || !width || dirty.left > 0 || dirty.top > 0 || dirty.right < width || dirty.bottom < height) return;
    const start = performance.now();
    const isCoarse = this.#isSlow && start - this.#lastWhole < restTime;
    this.#lastWhole = start;
    this.#forgetRest();
    if (isCoarse) this.#forgetRest = systemClock.after(restTime, () => this.repaint());
    // The browser draws when this frame's scripts have run, and only then comes to what waits.
    else setTimeout(() => (this.#isSlow = performance.now() - start > frameTime));
    const part = isCoarse ? Math.min(1, (movingRatio * width) / this.#sharpSize.width) : 1;
    const pixels = Math.round(this.#sharpSize.width * part);
    if (pixels === this.element.width) return;
    this.element.width = pixels;
    this.element.height = Math.round(this.#sharpSize.height * part);
  }

  #resize({ contentRect: { width, height }, devicePixelContentBoxSize: [pixels] }: ResizeObserverEntry): void {
    // A covered page has no size for a while; what it shows stays as it is.
    if (!width || !height || !pixels) return;
    const { pixelRatio } = hostWindow.metrics();
    // A browser that plays a phone tells the pixels of its own screen here, and the canvas would be blurred.
    const isTrue = Math.abs(pixels.inlineSize - width * pixelRatio) <= 1;
    this.#sharpSize = isTrue
      ? { width: pixels.inlineSize, height: pixels.blockSize }
      : { width: Math.round(width * pixelRatio), height: Math.round(height * pixelRatio) };
    Object.assign(this.element, this.#sharpSize);
    this.#size = { width, height };
    this.painting.resized?.(this.#size);
    // The new size has emptied the canvas, and the next frame would come too late.
    this.repaint();
    this.#paint();
  }

  #paint(): void {
    const dirty = this.#dirty;
    this.#dirty = undefined;
    if (!dirty || !this.#size.width) return;
    const context = this.#context;
    const ratio = this.element.width / this.#size.width;
    // Whole pixels of the screen, so that no seam shows around the region.
    const left = Math.max(0, Math.floor(dirty.left * ratio) - 1);
    const top = Math.max(0, Math.floor(dirty.top * ratio) - 1);
    const right = Math.min(this.element.width, Math.ceil(dirty.right * ratio) + 1);
    const bottom = Math.min(this.element.height, Math.ceil(dirty.bottom * ratio) + 1);
    if (right <= left || bottom <= top) return;
    context.save();
    context.beginPath();
    context.rect(left, top, right - left, bottom - top);
    context.clip();
    context.clearRect(left, top, right - left, bottom - top);
    context.scale(ratio, ratio);
    this.painting.paint(context, {
      left: left / ratio,
      top: top / ratio,
      right: right / ratio,
      bottom: bottom / ratio,
    });
    context.restore();
  }
}
