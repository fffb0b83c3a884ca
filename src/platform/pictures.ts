import { appLogError } from '../common/logger';
import { files, type Path } from './files';
import { clipped } from './rects';
import { readSource } from './sources';
import type { Rect, Size } from './window';
import { WorkerQueue } from './worker-queue';

/** A file of ours, one that comes with the app, an address on the web, or the content itself. */
export type Source = string | Blob;

interface Opening {
  /** The picture is made smaller where it goes beyond this. */
  width?: number;
  height?: number;
  /** For the longer side. */
  maxSide?: number;
  /** The colour under what is transparent. */
  ground?: string;
}

/** 80 to 100. */
type JpegQuality = 80 | 85 | 90 | 95 | 100;

interface Converted {
  picture: ImageBitmap;
  /** Comes later. */
  jpeg: Promise<Blob>;
}

/** Work on whole pictures. Whoever gets a bitmap closes it, also after a failure. */
interface Pictures {
  /** As the picture is seen, without decoding it. */
  size(source: Source): Promise<Size>;
  /** Gives the picture upright and never larger than it is. Fails when it can't be read. */
  decode(source: Source, opening?: Opening): Promise<ImageBitmap>;
  /** Opens a picture and writes it as a JPEG, while the caller already works with it. */
  convert(source: Source, quality: JpegQuality, opening?: Opening): Promise<Converted>;
  /** What a video shows at this moment, in that size. */
  frame(video: HTMLVideoElement, size: Size): Promise<ImageBitmap>;
  draw(size: Size, paint: (canvas: OffscreenCanvasRenderingContext2D) => void): Promise<ImageBitmap>;
  /** In whole pixels, as far as the rectangle lies within the picture; nothing when it is empty. */
  crop(picture: ImageBitmap, rect: Rect): Promise<ImageBitmap | null>;
  /** Red, green, blue and alpha of each pixel, row by row. */
  pixels(picture: ImageBitmap): Uint8ClampedArray;
  /** Uses the picture up. Gives false when the file could not be written. What is transparent becomes black. */
  writeJpeg(picture: ImageBitmap, to: Path, quality: JpegQuality): Promise<boolean>;
  /** Writes a copy of a photo with a picture laid on a part of it, which is used up. The page doesn't wait while both are drawn. */
  writeWith(photo: Source, picture: ImageBitmap, part: Rect, to: Path, quality: JpegQuality): Promise<boolean>;
  /** Uses the picture up, too. */
  writePng(picture: ImageBitmap, to: Path): Promise<boolean>;
}

/** What takes long, and therefore runs in a worker. */
export interface PictureCalls {
  decode(file: Blob, opening: Opening): Promise<ImageBitmap>;
  convert(file: Blob, opening: Opening, quality: number): Promise<Blob>;
  encode(picture: ImageBitmap, type: 'image/jpeg' | 'image/png', quality: number): Promise<Blob>;
  encodeWith(photo: Blob, picture: ImageBitmap, part: Rect, quality: number): Promise<Blob>;
  /** Uses the picture up. */
  resize(picture: ImageBitmap | VideoFrame, size: Size): Promise<ImageBitmap>;
}

const start = () => new Worker(new URL('./pictures.worker.ts', import.meta.url), { type: 'module' });
const queue = new WorkerQueue<PictureCalls>(start, { takesPictures: true });
/** Decoding a photo once more beside the other worker takes less time than handing its pixels around. */
const converter = new WorkerQueue<PictureCalls>(start, { restAfter: 60_000 });

const open = async (source: Source): Promise<Blob> => (source instanceof Blob ? source : readSource(source));

async function write(to: Path, encoding: Promise<Blob>): Promise<boolean> {
  try {
    await files.write(to, await encoding);
    return true;
  } catch (error) {
    appLogError(`The picture ${to} could not be written`, error);
    return false;
  }
}

function newCanvas({ width, height }: Size, options?: CanvasRenderingContext2DSettings) {
  if (!(width >= 1 && height >= 1)) throw new Error('Invalid image dimensions.');
  const canvas = new OffscreenCanvas(width, height);
  return { canvas, context: canvas.getContext('2d', options) as OffscreenCanvasRenderingContext2D };
}

async function sizeOf(file: Blob): Promise<Size | undefined> {
  const image = new Image();
  image.src = URL.createObjectURL(file);
  await new Promise((resolve) => {
    image.onload = image.onerror = resolve;
  });
  URL.revokeObjectURL(image.src);
  return image.naturalWidth ? { width: image.naturalWidth, height: image.naturalHeight } : undefined;
}

export const pictures: Pictures = {
  async size(source) {
    const file = await open(source);
    // Browsers keep what an image has loaded for minutes; its beginning nearly always tells the size.
    const beginning = file.slice(0, 2 ** 17, file.type);
    return (await sizeOf(beginning)) ?? (await sizeOf(file)) ?? Promise.reject(new Error('This is no picture.'));
  },

  async decode(source, opening = {}) {
    const file = await open(source);
    // Of several pictures that are opened at once, none waits behind a large one while the other worker is free.
    return (converter.waiting < queue.waiting ? converter : queue).ask('decode', [file, opening]);
  },
  async convert(source, quality, opening = {}) {
    const file = await open(source);
    const picture = queue.ask('decode', [file, opening]);
    const jpeg = converter.ask('convert', [file, opening, quality]);
    // Whoever gets no picture doesn't wait for this either.
    jpeg.catch(() => undefined);
    return { picture: await picture, jpeg };
  },

  async frame(video, size) {
    // A frame is handed on as it was decoded. To make a picture of it holds up the page, but not every browser has frames.
    const picture = 'VideoFrame' in globalThis ? new VideoFrame(video) : await createImageBitmap(video);
    try {
      return await queue.ask('resize', [picture, size]);
    } finally {
      picture.close();
    }
  },

  async draw(size, paint) {
    const { canvas, context } = newCanvas(size);
    context.imageSmoothingQuality = 'medium';
    paint(context);
    return canvas.transferToImageBitmap();
  },

  async crop(picture, rect) {
    const part = clipped(rect, picture);
    const [left, top] = [Math.trunc(part.left), Math.trunc(part.top)];
    const [width, height] = [Math.trunc(part.right - left), Math.trunc(part.bottom - top)];
    return width > 0 && height > 0 ? createImageBitmap(picture, left, top, width, height) : null;
  },

  pixels(picture) {
    const { context } = newCanvas(picture, { willReadFrequently: true });
    context.drawImage(picture, 0, 0);
    return context.getImageData(0, 0, picture.width, picture.height).data;
  },

  writeJpeg: (picture, to, quality) => write(to, queue.ask('encode', [picture, 'image/jpeg', quality])),
  writeWith: async (photo, picture, part, to, quality) =>
    write(to, queue.ask('encodeWith', [await open(photo), picture, part, quality])),
  writePng: (picture, to) => write(to, queue.ask('encode', [picture, 'image/png', 100])),
};
