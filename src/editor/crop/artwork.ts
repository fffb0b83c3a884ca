import { appLogError } from '../../common/logger';
import { clamp } from '../../common/numbers';
import type { Disposable } from '../../common/scope';
import { pictures, type Source } from '../../platform/pictures';
import { sizeOf, wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { CanvasPicture } from '../core/picture';
import { type Sheet, sheetAt } from '../core/sheets';
import { fitted, rectToView, type View } from '../core/view';
import type { Context } from '../strokes/line';
import { type Doodle, Doodles } from './doodles';
import { drawnSize, type Sticker } from './sticker';

/** What of the photo is kept. */
export interface Cut {
  /** In the photo's pixels. */
  readonly window: Rect;
  /** The frame fills the window, and fingers move the photo below it. */
  readonly frame?: CanvasPicture | undefined;
  readonly photoPlace: View;
}

const unmoved: View = { x: 0, y: 0, scale: 1 };

/** A photo with all that was done to it, in a form that needs no memory to speak of and fits any screen. */
export interface EditorSnapshot {
  readonly window: Rect;
  readonly photoPlace: View;
  readonly frame: Blob | undefined;
  readonly stickers: readonly (Omit<Sticker, 'picture'> & { readonly picture: Blob })[];
  readonly doodles: readonly Doodle[];
}

/** A photo with its frame, doodles and stickers. All places are in the photo's own pixels. */
export class Artwork implements Disposable {
  cut: Cut;
  /** The last one is on top. */
  stickers: readonly Sticker[] = [];
  readonly doodles: Doodles;

  constructor(readonly photo: CanvasPicture) {
    this.cut = this.whole;
    this.doodles = new Doodles(photo.size, photo.copy);
  }

  static async open(source: Source, snapshot?: EditorSnapshot): Promise<Artwork> {
    const artwork = new Artwork(await CanvasPicture.open(source));
    if (snapshot) await artwork.#restore(snapshot);
    return artwork;
  }

  get size(): Size {
    return this.photo.size;
  }

  /** All of the photo, without a frame. */
  get whole(): Cut {
    return { window: wholeOf(this.photo.size), photoPlace: unmoved };
  }

  /** A hundredth of a pixel is no cut. */
  isWhole({ left, top, right, bottom }: Rect): boolean {
    const { width, height } = this.size;
    return Math.max(Math.abs(left), Math.abs(top), Math.abs(right - width), Math.abs(bottom - height)) < 0.01;
  }

  snapshot(window = this.cut.window): EditorSnapshot {
    const { frame, photoPlace } = this.cut;
    return {
      window,
      photoPlace,
      frame: frame?.file,
      stickers: this.stickers.map((sticker) => ({ ...sticker, picture: sticker.picture.file })),
      doodles: this.doodles.all,
    };
  }

  /** What the screen shows below the stickers, with the photo at this place; the frame only when the photo is cut. */
  ground(isCut: boolean, photoPlace: View): Sheet[] {
    const { window, frame } = this.cut;
    const whole = wholeOf(this.size);
    const ground = [sheetAt(rectToView(photoPlace, whole), this.photo.copy)];
    if (isCut && frame) ground.push(sheetAt(framePlace(window, frame.size), frame.copy));
    const { picture } = this.doodles;
    return picture ? [...ground, sheetAt(whole, picture)] : ground;
  }

  /**
   * A part of the picture from the files themselves, in the photo's own pixels, or scaled so that it fills another size.
   */
  async render(window: Rect, isCut: boolean, size?: Size): Promise<ImageBitmap> {
    const part = size ? window : wholePixels(window, this.size);
    if (!size && this.#isBare) {
      const cut = await this.photo.withWhole((photo) => pictures.crop(photo, part));
      if (cut) return cut;
    }
    const output = size ?? sizeOf(part);
    const { x, y, scale } = fitted(part, wholeOf(output), true);
    const used = [
      this.photo,
      ...(isCut && this.cut.frame ? [this.cut.frame] : []),
      ...this.stickers.map((s) => s.picture),
    ];
    return withAllWhole([...new Set(used)], (wholes) =>
      pictures.draw(output, (context) => {
        context.imageSmoothingQuality = 'high';
        context.setTransform(scale, 0, 0, scale, x, y);
        this.#paintWhole(context, isCut ? part : undefined, (picture) => wholes.get(picture) ?? picture.copy);
      }),
    );
  }

  dispose(): void {
    for (const picture of [this.photo, this.cut.frame, ...this.stickers.map((sticker) => sticker.picture)]) {
      picture?.close();
    }
    this.doodles.dispose();
  }

  /** There is nothing but the photo, whose pixels then need no drawing. */
  get #isBare(): boolean {
    const { frame, photoPlace } = this.cut;
    return !frame && photoPlace === unmoved && !this.stickers.length && !this.doodles.all.length;
  }

  async #restore({ frame, stickers, doodles, ...cut }: EditorSnapshot): Promise<void> {
    this.cut = { ...cut, frame: frame && (await openOrSkip(frame)) };
    const opened = await Promise.all(
      stickers.map(async (sticker) => ({ ...sticker, picture: await openOrSkip(sticker.picture) })),
    );
    this.stickers = opened.filter((sticker): sticker is Sticker => sticker.picture !== undefined);
    this.doodles.restore(doodles);
  }

  #paintWhole(context: Context, window: Rect | undefined, pictureOf: (picture: CanvasPicture) => ImageBitmap): void {
    const { photoPlace, frame } = this.cut;
    const draw = (picture: CanvasPicture, { left, top, right, bottom }: Rect) =>
      context.drawImage(pictureOf(picture), left, top, right - left, bottom - top);
    if (window) clip(context, window);
    draw(this.photo, rectToView(photoPlace, wholeOf(this.size)));
    if (window && frame) draw(frame, framePlace(window, frame.size));
    this.doodles.paintSharp(context);
    for (const sticker of this.stickers) paintSticker(context, sticker, pictureOf(sticker.picture));
  }
}

function clip(context: Context, { left, top, right, bottom }: Rect): void {
  context.beginPath();
  context.rect(left, top, right - left, bottom - top);
  context.clip();
}

/** As wide as the window, and as high when only whole pixels keep it from having its shape. */
function framePlace({ left, top, right, bottom }: Rect, { width, height }: Size): Rect {
  const ratio = height / width;
  const end = top + (right - left) * ratio;
  return { left, top, right, bottom: Math.abs(end - bottom) <= 1 + ratio ? bottom : end };
}

async function openOrSkip(file: Blob): Promise<CanvasPicture | undefined> {
  try {
    return await CanvasPicture.open(file, { isTransparent: true });
  } catch (error) {
    appLogError('A picture of an earlier edit could not be opened', error);
    return undefined;
  }
}

function paintSticker(context: Context, sticker: Sticker, picture: ImageBitmap): void {
  const { center, scale, angle, isMirrored, size, fit } = sticker;
  context.save();
  context.translate(center.x, center.y);
  context.rotate(angle);
  context.scale(isMirrored ? -scale : scale, scale);
  if (fit === 'cover') {
    context.beginPath();
    context.rect(-size.width / 2, -size.height / 2, size.width, size.height);
    context.clip();
  }
  const { width, height } = drawnSize(sticker);
  context.drawImage(picture, -width / 2, -height / 2, width, height);
  context.restore();
}

/** As many whole pixels as the window has, so that a cut needs no blending and stays sharp. */
function wholePixels({ left, top, right, bottom }: Rect, photo: Size): Rect {
  const along = (start: number, end: number, room: number) => {
    const length = clamp(Math.trunc(Math.round((end - start) * 10) / 10), 1, room);
    const first = clamp(Math.round(start), 0, room - length);
    return [first, first + length] as const;
  };
  const [x, y] = [along(left, right, photo.width), along(top, bottom, photo.height)];
  return { left: x[0], top: y[0], right: x[1], bottom: y[1] };
}

/** Lends several pictures whole, all at the same time. */
async function withAllWhole<T>(
  [first, ...others]: readonly CanvasPicture[],
  use: (wholes: Map<CanvasPicture, ImageBitmap>) => T,
): Promise<Awaited<T>> {
  if (!first) return await use(new Map());
  return await first.withWhole((whole) => withAllWhole(others, (wholes) => use(wholes.set(first, whole))));
}
