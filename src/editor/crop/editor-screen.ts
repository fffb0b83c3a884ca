import type { Off } from '../../common/scope';
import { graphicsLosses, watchGraphics } from '../../platform/graphics';
import type { Rect, Size } from '../../platform/window';
import { Frames } from '../core/frames';
import type { View } from '../core/view';
import { type CropLook, CropOverlay } from './crop-overlay';
import { newShape, setShape } from './shapes';
import { type Sheet, Sheets } from './sheets';
import type { Sticker } from './sticker';
import { StickerSelection } from './sticker-selection';

/** What the editor shows, from the ground up. */
export interface Scene {
  readonly view: View;
  /** Of the screen; the picture shows nowhere else. */
  readonly part: Rect;
  readonly ground: readonly Sheet[];
  /** The doodle that is being drawn: paths of SVG in the photo's pixels. */
  readonly line: { readonly paths: readonly string[]; readonly width: number } | undefined;
  readonly stickers: readonly Sheet[];
  readonly selected: Sticker | undefined;
  readonly crop: { readonly window: Rect; readonly dim: number; readonly look: CropLook } | undefined;
}

interface Showing {
  resized(size: Size): void;
  /** Nothing as long as there is no photo. */
  scene(): Scene | undefined;
}

/**
 * Shows an artwork at the place of a canvas, on which nothing is drawn: to draw one as large as a phone's screen takes a
 * slow device longer than a frame has. Each picture is a layer of its own, which the browser moves.
 */
export class EditorScreen {
  readonly frames: Frames;
  #size: Size = { width: 0, height: 0 };
  readonly #ground = new Sheets();
  readonly #line = newShape('g', {
    ...{ fill: 'none', stroke: 'white', 'stroke-linecap': 'round', 'stroke-linejoin': 'round' },
  });
  readonly #lines = newShape('svg', {}, [this.#line]);
  readonly #stickers = new Sheets();
  readonly #selection = new StickerSelection();
  readonly #crop = new CropOverlay();
  readonly #above = newShape('svg', {}, [this.#selection.element, this.#crop.element]);
  readonly #layers = document.createElement('div');
  readonly #observer: ResizeObserver;
  readonly #stopWatching: Off;

  constructor(
    canvas: HTMLCanvasElement,
    private readonly showing: Showing,
  ) {
    this.frames = new Frames(canvas, () => this.#show());
    // Without a place of its own, it begins where the canvas does.
    this.#layers.style.cssText = 'position: absolute; overflow: clip; contain: strict; pointer-events: none';
    this.#lines.style.cssText = this.#above.style.cssText = 'position: absolute; inset: 0; width: 100%; height: 100%';
    this.#layers.append(this.#ground.element, this.#lines, this.#stickers.element, this.#above);
    canvas.before(this.#layers);
    this.#observer = new ResizeObserver(([entry]) => {
      // A covered page has no size for a while; what it shows stays as it is.
      if (!entry?.contentRect.width || !entry.contentRect.height) return;
      const { width, height } = entry.contentRect;
      this.#size = { width, height };
      Object.assign(this.#layers.style, { width: `${width}px`, height: `${height}px` });
      showing.resized(this.#size);
      this.#show();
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
    this.#ground.dispose();
    this.#stickers.dispose();
    this.#layers.remove();
  }

  #show(): void {
    const scene = this.#size.width && this.showing.scene();
    if (!scene) return;
    const { view, part, line, selected, crop } = scene;
    this.#ground.show(scene.ground, view, part);
    this.#stickers.show(scene.stickers, view, part);

    const { width, height } = this.#size;
    this.#lines.style.clipPath = `inset(${part.top}px ${width - part.right}px ${height - part.bottom}px ${part.left}px)`;
    const paths = line?.paths ?? [];
    while (this.#line.childElementCount > paths.length) this.#line.lastChild?.remove();
    while (this.#line.childElementCount < paths.length) this.#line.append(newShape('path'));
    for (const [index, d] of paths.entries()) setShape(this.#line.children[index] as Element, { d });
    setShape(this.#line, {
      'stroke-width': line?.width ?? 0,
      transform: `matrix(${view.scale} 0 0 ${view.scale} ${view.x} ${view.y})`,
    });

    this.#selection.element.style.display = selected ? '' : 'none';
    if (selected) this.#selection.show(selected, view);
    this.#crop.element.style.display = crop ? '' : 'none';
    if (crop) this.#crop.show(crop.window, crop.dim, crop.look);
  }
}
