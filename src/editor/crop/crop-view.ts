import { failed, type LoadState, loaded, loading } from '../../common/load-state';
import { appLogError } from '../../common/logger';
import type { Disposable } from '../../common/scope';
import { signal } from '../../common/signals';
import { pictures, type Source } from '../../platform/pictures';
import { wholeOf } from '../../platform/rects';
import type { Size } from '../../platform/window';
import { CanvasPicture } from '../core/picture';
import { type Sheet, sheetAt } from '../core/sheets';
import { ZoomCanvas } from '../core/zoom-canvas';

/** A photo under a window that stands still; fingers move and zoom the photo, which always fills the window. */
export class CropView implements Disposable {
  readonly photo = signal<LoadState<Size>>(loading);
  readonly canvas = new ZoomCanvas({
    limits: { fills: true, most: 2 },
    pace: { pixel: 4, scale: 400 },
    sheets: () => this.#sheets(),
  });
  #source: Source | undefined;
  #picture: CanvasPicture | undefined;
  #isMirrored = false;

  /** Shows another photo from its beginning; the one that is there stays as it is. */
  async show(source: Source): Promise<void> {
    if (source === this.#source) return;
    this.#source = source;
    this.#put(undefined);
    this.photo.value = loading;
    try {
      const picture = await CanvasPicture.open(source);
      if (source !== this.#source) return picture.close();
      this.#put(picture);
      this.photo.value = loaded(picture.size);
    } catch (error) {
      if (source !== this.#source) return;
      appLogError('A photo to crop could not be opened', error);
      this.photo.value = failed(error);
    }
  }

  mirror(isMirrored: boolean): void {
    this.#isMirrored = isMirrored;
    this.canvas.repaint();
  }

  /**
   * What the window shows, from the photo itself, in so many pixels; while the photo still springs back, what it will
   * show then. Nothing while there is no photo.
   */
  async exportCanvasImage(size: Size): Promise<ImageBitmap | undefined> {
    const { area, restingView: view } = this.canvas;
    if (!this.#picture || !area) return undefined;
    const photo = this.#picture.size;
    return this.#picture.withWhole((picture) =>
      pictures.draw(size, (context) => {
        context.scale(size.width / area.width, size.height / area.height);
        context.translate(view.x, view.y);
        context.scale(view.scale, view.scale);
        this.#draw(context, picture, photo);
      }),
    );
  }

  dispose(): void {
    this.#source = undefined;
    this.canvas.freeze();
    this.#put(undefined);
  }

  #put(picture: CanvasPicture | undefined): void {
    this.#picture?.close();
    this.#picture = picture;
    this.canvas.setPhoto(picture?.size);
  }

  #sheets(): Sheet[] {
    if (!this.#picture) return [];
    const { copy, size } = this.#picture;
    const sheet = sheetAt(wholeOf(size), copy);
    if (!this.#isMirrored) return [sheet];
    return [{ ...sheet, transform: `translate(${size.width}px) scaleX(-1) ${sheet.transform}` }];
  }

  #draw(context: OffscreenCanvasRenderingContext2D, picture: ImageBitmap, { width, height }: Size): void {
    if (this.#isMirrored) {
      context.translate(width, 0);
      context.scale(-1, 1);
    }
    context.drawImage(picture, 0, 0, width, height);
  }
}

/** Lends what several windows show, each in so many pixels. */
export async function withWindows<T>(
  views: readonly CropView[],
  size: Size,
  use: (shown: readonly ImageBitmap[]) => Promise<T>,
): Promise<T> {
  const shown: ImageBitmap[] = [];
  try {
    // One after the other: two large photos may be more than a phone can hold.
    for (const view of views) {
      const picture = await view.exportCanvasImage(size);
      if (!picture) throw new Error('A photo is missing.');
      shown.push(picture);
    }
    return await use(shown);
  } finally {
    for (const picture of shown) picture.close();
  }
}
