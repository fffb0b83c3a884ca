import type { Rect, Size } from '../../platform/window';
import type { Frames } from '../core/frames';
import { Layers } from '../core/layers';
import { newShape, setShape } from '../core/shapes';
import { type Sheet, Sheets } from '../core/sheets';
import type { View } from '../core/view';
import { type CropLook, CropOverlay } from './crop-overlay';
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

/** Shows an artwork at the place of a canvas. Each picture is a layer of its own, which the browser moves. */
export class EditorScreen {
  readonly #ground = new Sheets();
  readonly #line = newShape('g', {
    ...{ fill: 'none', stroke: 'white', 'stroke-linecap': 'round', 'stroke-linejoin': 'round' },
  });
  readonly #lines = newShape('svg', {}, [this.#line]);
  readonly #stickers = new Sheets();
  readonly #selection = new StickerSelection();
  readonly #crop = new CropOverlay();
  readonly #above = newShape('svg', {}, [this.#selection.element, this.#crop.element]);
  readonly #layers: Layers;

  constructor(
    canvas: HTMLCanvasElement,
    private readonly showing: Showing,
  ) {
    // Nothing is to be seen of them before the photo is there.
    this.#selection.element.style.display = this.#crop.element.style.display = 'none';
    this.#lines.style.cssText = this.#above.style.cssText = 'position: absolute; inset: 0; width: 100%; height: 100%';
    const layers = [this.#ground.element, this.#lines, this.#stickers.element, this.#above];
    this.#layers = new Layers(canvas, layers, { resized: (size) => showing.resized(size), show: () => this.#show() });
  }

  get frames(): Frames {
    return this.#layers.frames;
  }

  /** Nothing until the canvas has been laid out. */
  get size(): Size {
    return this.#layers.size;
  }

  /** Goes on showing what it shows. */
  freeze(): void {
    this.#layers.freeze();
  }

  dispose(): void {
    this.#layers.dispose();
    this.#ground.dispose();
    this.#stickers.dispose();
  }

  #show(): void {
    const scene = this.showing.scene();
    if (!scene) return;
    const { view, part, line, selected, crop } = scene;
    this.#ground.show(scene.ground, view, part);
    this.#stickers.show(scene.stickers, view, part);

    const { width, height } = this.size;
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
