import { hostWindow, type Rect, type Size } from '../../platform/window';
import { motionTime } from '../../ui/motion';

export interface Painting {
  /** Draws in pixels of the screen. All that lies outside the region is kept as it is. */
  paint(context: CanvasRenderingContext2D, region: Rect): void;
  /** The canvas has got its first size, or another one. */
  resized?(size: Size): void;
}

interface Animation {
  start: number | undefined;
  ms: number;
  step(part: number): void;
}

const union = (a: Rect, b: Rect): Rect => ({
  left: Math.min(a.left, b.left),
  top: Math.min(a.top, b.top),
  right: Math.max(a.right, b.right),
  bottom: Math.max(a.bottom, b.bottom),
});

/** A canvas that draws itself: once a frame at most, sharp on every screen, and only where something has changed. */
export class PaintedCanvas {
  readonly #context: CanvasRenderingContext2D;
  readonly #observer: ResizeObserver;
  #size: Size = { width: 0, height: 0 };
  #pixelRatio = 1;
  #frame = 0;
  #dirty: Rect | undefined;
  #animation: Animation | undefined;
  #isFrozen = false;

  constructor(
    readonly element: HTMLCanvasElement,
    private readonly painting: Painting,
  ) {
    this.#context = element.getContext('2d') as CanvasRenderingContext2D;
    this.#observer = new ResizeObserver(([entry]) => entry && this.#resize(entry));
    this.#observer.observe(element, { box: 'device-pixel-content-box' });
  }

  /** On the screen; nothing until the canvas has been laid out. */
  get size(): Size {
    return this.#size;
  }

  get isMoving(): boolean {
    return this.#animation !== undefined;
  }

  /** Draws anew with the next frame: the region, or all. */
  repaint(region: Rect = { left: 0, top: 0, right: this.#size.width, bottom: this.#size.height }): void {
    this.#dirty = this.#dirty ? union(this.#dirty, region) : region;
    this.#ask();
  }

  /** Runs `step` with each frame, from just above 0 to 1; it takes the place of one that still runs. */
  animate(ms: number, step: (part: number) => void): void {
    this.#animation = { start: undefined, ms: motionTime(this.element, ms), step };
    this.#ask();
  }

  /** Leaves everything where it is. */
  stopMoving(): void {
    this.#animation = undefined;
  }

  /** Goes on showing what it shows, and asks its painting for nothing more. */
  freeze(): void {
    this.#isFrozen = true;
    this.#observer.disconnect();
    cancelAnimationFrame(this.#frame);
  }

  dispose(): void {
    this.freeze();
    // Gives its memory back at once.
    this.element.width = 0;
    this.element.height = 0;
  }

  #ask(): void {
    if (this.#isFrozen) return;
    this.#frame ||= requestAnimationFrame((now) => {
      this.#frame = 0;
      this.#move(now);
      this.#paint();
    });
  }

  #move(now: number): void {
    const animation = this.#animation;
    if (!animation) return;
    animation.start ??= now - 16;
    const part = Math.min(1, (now - animation.start) / animation.ms);
    if (part === 1) this.#animation = undefined;
    animation.step(part);
    this.repaint();
  }

  #resize({ contentRect: { width, height }, devicePixelContentBoxSize: [pixels] }: ResizeObserverEntry): void {
    // A covered page has no size for a while; what it shows stays as it is.
    if (!width || !height || !pixels) return;
    const { pixelRatio } = hostWindow.metrics();
    // A browser that plays a phone tells the pixels of its own screen here, and the canvas would be blurred.
    const isTrue = Math.abs(pixels.inlineSize - width * pixelRatio) <= 1;
    this.element.width = isTrue ? pixels.inlineSize : Math.round(width * pixelRatio);
    this.element.height = isTrue ? pixels.blockSize : Math.round(height * pixelRatio);
    this.#pixelRatio = this.element.width / width;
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
    const ratio = this.#pixelRatio;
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
