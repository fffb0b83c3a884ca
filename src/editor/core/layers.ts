import type { Off } from '../../common/scope';
import { graphicsLosses, watchGraphics } from '../../platform/graphics';
import type { Size } from '../../platform/window';
import { Frames } from './frames';

export interface Layered {
  /** The canvas has got its first size, or another one. */
  resized(size: Size): void;
  /** Brings the layers up to date. */
  show(): void;
}

/**
 * Layers at the place of a canvas, on which nothing is drawn: to draw one as large as a phone's screen takes a slow device
 * longer than a frame has.
 */
export class Layers {
  readonly frames: Frames;
  #size: Size = { width: 0, height: 0 };
  readonly #element = document.createElement('div');
  readonly #observer: ResizeObserver;
  readonly #stopWatching: Off;

  /** The last one is on top. */
  constructor(canvas: HTMLCanvasElement, layers: readonly Element[], layered: Layered) {
    const show = () => this.#size.width && layered.show();
    this.frames = new Frames(canvas, show);
    // Without a place of its own, it begins where the canvas does.
    this.#element.style.cssText = 'position: absolute; overflow: clip; contain: strict; pointer-events: none';
    this.#element.append(...layers);
    canvas.before(this.#element);
    this.#observer = new ResizeObserver(([entry]) => {
      // A covered page has no size for a while; what it shows stays as it is.
      if (!entry?.contentRect.width || !entry.contentRect.height) return;
      const { width, height } = entry.contentRect;
      this.#size = { width, height };
      Object.assign(this.#element.style, { width: `${width}px`, height: `${height}px` });
      layered.resized(this.#size);
      show();
    });
    this.#observer.observe(canvas);
    watchGraphics();
    this.#stopWatching = graphicsLosses.subscribe(() => this.frames.ask());
  }

  /** Nothing until the canvas has been laid out. */
  get size(): Size {
    return this.#size;
  }

  /** Goes on showing what it shows. */
  freeze(): void {
    this.frames.freeze();
    this.#observer.disconnect();
    this.#stopWatching();
  }

  dispose(): void {
    this.freeze();
    this.#element.remove();
  }
}
