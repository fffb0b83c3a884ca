import { wholeOf } from '../../platform/rects';
import type { Size } from '../../platform/window';
import { Layers } from './layers';
import { newShape } from './shapes';
import { type Sheet, Sheets } from './sheets';
import type { View } from './view';

export interface PhotoLayering {
  resized(size: Size): void;
  view(): View;
  /** The last one is on top. */
  sheets(): readonly Sheet[];
  /** Lies on them, in pixels of the screen. */
  above?: SVGElement | undefined;
}

/** A photo that the browser moves. */
export class PhotoLayers {
  readonly #sheets = new Sheets();
  readonly #layers: Layers;

  constructor(canvas: HTMLCanvasElement, { resized, view, sheets, above }: PhotoLayering) {
    const elements: Element[] = [this.#sheets.element];
    if (above) {
      const shapes = newShape('svg', {}, [above]);
      shapes.style.cssText = 'position: absolute; inset: 0; width: 100%; height: 100%';
      elements.push(shapes);
    }
    this.#layers = new Layers(canvas, elements, {
      resized,
      show: () => this.#sheets.show(sheets(), view(), wholeOf(this.#layers.size)),
    });
  }

  repaint(): void {
    this.#layers.frames.ask();
  }

  animate(ms: number, step: (part: number) => void): void {
    this.#layers.frames.animate(ms, step);
  }

  stopMoving(): void {
    this.#layers.frames.stopMoving();
  }

  freeze(): void {
    this.#layers.freeze();
  }

  dispose(): void {
    this.#layers.dispose();
    this.#sheets.dispose();
  }
}
