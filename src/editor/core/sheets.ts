import { graphicsLosses } from '../../platform/graphics';
import { hostWindow, type Rect } from '../../platform/window';
import type { View } from './view';

/** A picture that lies on a photo. */
export interface Sheet {
  readonly picture: ImageBitmap;
  /** Leads from its pixels to the photo's, in the words of CSS. */
  readonly transform: string;
  /** How much of it is cut off at the top and bottom, and at the sides, from 0 to 1. */
  readonly inset?: readonly [y: number, x: number];
}

/** Fills a part of the photo with a picture. */
export const sheetAt = ({ left, top, right, bottom }: Rect, picture: ImageBitmap): Sheet => ({
  picture,
  transform: `matrix(${(right - left) / picture.width}, 0, 0, ${(bottom - top) / picture.height}, ${left}, ${top})`,
});

/** Few devices show a canvas that is longer. */
const longestSide = 4096;

/**
 * A part of a picture, on a canvas of the kind that shares its pixels. Others would take a copy of them, and without a GPU
 * another one with every frame in which something moves on the page.
 */
function partOf(picture: ImageBitmap, x: number, y: number): HTMLCanvasElement {
  const [width, height] = [Math.min(longestSide, picture.width - x), Math.min(longestSide, picture.height - y)];
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  canvas.style.cssText = `position: absolute; left: ${x}px; top: ${y}px`;
  // It is there before the next frame. Only a picture that has been closed meanwhile can't be had.
  createImageBitmap(picture, x, y, width, height).then(
    (part) => (canvas.width ? canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(part) : part.close()),
    () => undefined,
  );
  return canvas;
}

/** Gives its memory back at once. */
function empty(canvas: HTMLCanvasElement): void {
  // An empty picture of the same size would take its place.
  canvas.width = canvas.height = 0;
  canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(null);
}

function drawnOf(picture: ImageBitmap): HTMLElement {
  const drawn = document.createElement('div');
  drawn.style.cssText = `position: absolute; left: 0; top: 0; transform-origin: 0 0`;
  drawn.style.width = `${picture.width}px`;
  drawn.style.height = `${picture.height}px`;
  // Each part lies over the rim of the one before, so that no seam shows.
  const rim = 2;
  for (let y = 0; y === 0 || y < picture.height - rim; y += longestSide - rim) {
    for (let x = 0; x === 0 || x < picture.width - rim; x += longestSide - rim) drawn.append(partOf(picture, x, y));
  }
  return drawn;
}

/** Pictures that are drawn once; then the browser moves them, which takes it no longer than to scroll. */
export class Sheets {
  readonly element = document.createElement('div');
  readonly #photo = this.element.appendChild(document.createElement('div'));
  #drawn = new Map<ImageBitmap, HTMLElement>();
  #losses = graphicsLosses.peek();

  constructor() {
    this.element.style.cssText = 'position: absolute; overflow: clip; contain: strict';
    this.#photo.style.cssText = 'position: absolute; left: 0; top: 0; transform-origin: 0 0; will-change: transform';
  }

  /** The last one is on top. Nothing shows outside a part of the screen. */
  show(sheets: readonly Sheet[], { x, y, scale }: View, part: Rect): void {
    // On whole pixels, or the browser would move what lies in it there.
    const { pixelRatio } = hostWindow.metrics();
    const whole = (place: number) => Math.round(place * pixelRatio) / pixelRatio;
    const [left, top] = [whole(part.left), whole(part.top)];
    Object.assign(this.element.style, {
      left: `${left}px`,
      top: `${top}px`,
      width: `${Math.max(0, whole(part.right) - left)}px`,
      height: `${Math.max(0, whole(part.bottom) - top)}px`,
    });
    this.#photo.style.transform = `matrix(${scale}, 0, 0, ${scale}, ${x - left}, ${y - top})`;
    if (this.#losses !== graphicsLosses.peek()) this.#keep([]);
    this.#losses = graphicsLosses.peek();
    this.#keep(sheets.map(({ picture }) => picture));
    for (const { picture, transform, inset } of sheets) {
      const { style } = this.#drawn.get(picture) as HTMLElement;
      style.transform = transform;
      style.clipPath = inset ? `inset(${inset[0] * 100}% ${inset[1] * 100}%)` : '';
    }
  }

  dispose(): void {
    this.#keep([]);
  }

  #keep(pictures: readonly ImageBitmap[]): void {
    const before = [...this.#drawn.keys()];
    if (pictures.length === before.length && pictures.every((picture, index) => picture === before[index])) return;
    const last = this.#drawn;
    this.#drawn = new Map(pictures.map((picture) => [picture, last.get(picture) ?? drawnOf(picture)]));
    for (const [picture, drawn] of last) {
      if (this.#drawn.has(picture)) continue;
      for (const canvas of drawn.querySelectorAll('canvas')) empty(canvas);
    }
    this.#photo.replaceChildren(...this.#drawn.values());
  }
}
