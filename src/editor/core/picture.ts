import { pictures, type Source } from '../../platform/pictures';
import { readSource } from '../../platform/sources';
import { hostWindow, type Size } from '../../platform/window';

/** Under what is transparent, on the screen as in the saved file. */
const ground = 'white';

function screenPixels(): Size {
  const { size, pixelRatio } = hostWindow.metrics();
  return { width: Math.ceil(size.width * pixelRatio), height: Math.ceil(size.height * pixelRatio) };
}

/** The longer side of a copy that has as many pixels as the screen, and the photo's shape. */
function longerSideOfCopy(photo: Size): number {
  const { width, height } = screenPixels();
  const scale = Math.min(1, Math.sqrt((width * height) / (photo.width * photo.height)));
  return Math.ceil(Math.max(photo.width, photo.height) * scale);
}

/** A picture as canvases use it: a copy for the screen, and the picture itself for what is saved. */
export class CanvasPicture {
  private constructor(
    /** In its own pixels, which the copy has fewer of. */
    readonly size: Size,
    readonly copy: ImageBitmap,
    readonly file: Blob,
    private readonly ground: string | undefined,
  ) {}

  /** Fails when there is no such picture. */
  static async open(source: Source, { isTransparent = false } = {}): Promise<CanvasPicture> {
    const file = source instanceof Blob ? source : await readSource(source);
    const size = await pictures.size(file);
    // What is transparent lies on a photo and is seen as a whole.
    const opening = isTransparent ? screenPixels() : { maxSide: longerSideOfCopy(size), ground };
    return new CanvasPicture(size, await pictures.decode(file, opening), file, isTransparent ? undefined : ground);
  }

  /** The same once more, to be closed by itself. Both share their pixels. */
  async again(): Promise<CanvasPicture> {
    return new CanvasPicture(this.size, await createImageBitmap(this.copy), this.file, this.ground);
  }

  /** Lends the picture itself, read from its file again. For one that is made smaller by a scale, the copy may do. */
  async withWhole<T>(use: (picture: ImageBitmap) => T, scale = 1): Promise<Awaited<T>> {
    if (this.copy.width >= this.size.width * scale) return await use(this.copy);
    const whole = await pictures.decode(this.file, this.ground ? { ground: this.ground } : {});
    try {
      return await use(whole);
    } finally {
      whole.close();
    }
  }

  close(): void {
    this.copy.close();
  }
}
