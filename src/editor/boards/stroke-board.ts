import { failed, type LoadState, loaded, loading } from '../../common/load-state';
import { appLogError } from '../../common/logger';
import type { Disposable } from '../../common/scope';
import { computed, type Signal, signal } from '../../common/signals';
import { haptics } from '../../platform/haptics';
import type { Source } from '../../platform/pictures';
import { wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { CanvasPicture } from '../core/picture';
import { rectToPhoto, type View } from '../core/view';
import { type Pen, ZoomCanvas } from '../core/zoom-canvas';
import type { Context } from '../strokes/line';
import type { Brush, Stroke } from '../strokes/stroke';
import { type StrokeHistory, StrokeSheet } from '../strokes/stroke-sheet';
import type { Look } from './looks';

interface Kind {
  look: Look;
  color: string;
  /** Of the picture of all strokes on the screen. */
  strokesSize(photo: CanvasPicture): Size;
  /** How close two fingers bring the photo, in times the size at which all of it shows. */
  most?: number | undefined;
  /** What a brush's width counts on: the screen, however far the photo is zoomed, or the photo as it shows at first. */
  brushOn?: 'screen' | 'photo';
}

interface Sources {
  photo: Source | Promise<Source>;
  /** Without it, the photo itself lies there. */
  hidden?: Source;
}

interface BoardPhotos {
  readonly photo: CanvasPicture;
  readonly hidden: CanvasPicture;
}

const doubleTapTime = 300;

const noStrokes: StrokeHistory = { kept: [], undone: [] };

/** A photo to paint on, with another one below it. A page keeps it; a canvas shows it while there is one. */
export class StrokeBoard implements Disposable {
  /** The photo's size, once both are there. */
  readonly photo = signal<LoadState<Size>>(loading);
  /** What the next stroke is drawn with. */
  brush: Brush;
  /** Fingers have brought the photo closer. */
  readonly isClose: Signal<boolean> = signal(false);
  readonly canvas: ZoomCanvas;
  readonly #opened: Promise<BoardPhotos>;
  readonly #sheet = signal<StrokeSheet | undefined>(undefined);
  readonly strokes = computed(() => this.#sheet.value?.history.value ?? noStrokes);
  #photos: BoardPhotos | undefined;
  #look: Look;
  #isDisposed = false;

  constructor(
    sources: Sources,
    private readonly kind: Kind,
    brush: Brush,
    strokes: readonly Stroke[] = [],
  ) {
    this.brush = brush;
    this.#look = kind.look;
    this.canvas = new ZoomCanvas({
      limits: { fills: false, most: kind.most ?? 5 },
      pace: { pixel: 5, scale: 500 },
      pen: this.#newPen(),
      paint: (context, region) => {
        this.isClose.value = !this.canvas.isHome;
        this.paint(context, region);
      },
    });
    this.#opened = this.#open(sources, strokes);
    // Who exports hears of it; `photo` tells all others.
    this.#opened.catch(() => undefined);
  }

  get look(): Look {
    return this.#look;
  }

  set look(look: Look) {
    if (look === this.#look) return;
    this.#look = look;
    this.canvas.repaint();
  }

  undo(): void {
    this.#change((sheet) => sheet.undo());
  }

  redo(): void {
    this.#change((sheet) => sheet.redo());
  }

  invert(): void {
    this.#change((sheet) => sheet.invert());
  }

  /** Takes all strokes away for good. */
  clear(): void {
    this.#sheet.peek()?.restore([]);
    this.canvas.repaint();
  }

  /** Lends what an export is made of. Waits for the photos, and fails when they can't be read. */
  async whenOpen(): Promise<BoardPhotos & { strokes: StrokeSheet }> {
    const photos = await this.#opened;
    return { ...photos, strokes: this.#sheet.peek() as StrokeSheet };
  }

  dispose(): void {
    this.#isDisposed = true;
    // Its page may still be on its way out.
    this.canvas.freeze();
    this.#close();
  }

  async #open({ photo, hidden }: Sources, strokes: readonly Stroke[]): Promise<BoardPhotos> {
    try {
      const [first, second] = await openBoth(await photo, hidden);
      this.#photos = { photo: first, hidden: second };
      if (this.#isDisposed) {
        this.#close();
        throw new Error('The board has gone.');
      }
      const sheet = new StrokeSheet(first.size, this.kind.color, this.kind.strokesSize(first));
      sheet.restore(strokes);
      this.#sheet.value = sheet;
      this.canvas.setPhoto(first.size);
      this.photo.value = loaded(first.size);
      return this.#photos;
    } catch (error) {
      if (!this.#isDisposed) appLogError('The photos of a board could not be opened', error);
      this.photo.value = failed(error);
      throw error;
    }
  }

  #close(): void {
    this.#photos?.photo.close();
    this.#photos?.hidden.close();
  }

  #change(change: (sheet: StrokeSheet) => Rect | undefined): void {
    const sheet = this.#sheet.peek();
    const region = sheet && change(sheet);
    if (!region) return;
    haptics.light();
    this.canvas.repaint(region);
  }

  #newPen(): Pen {
    /** The stroke belongs to this view; when the canvas changes its size, the finger points elsewhere. */
    let view: View | undefined;
    let lastTap = Number.NEGATIVE_INFINITY;
    const repaint = (region: Rect | undefined) => region && this.canvas.repaint(region);
    return {
      start: (at) => {
        const { canvas, brush } = this;
        view = canvas.view;
        const seen = rectToPhoto(view, wholeOf(canvas.area as Size));
        const scale = this.kind.brushOn === 'photo' ? canvas.homeScale : view.scale;
        this.#sheet.peek()?.start({ ...brush, width: brush.width / scale }, at, seen);
      },
      move: (places) => {
        const sheet = this.#sheet.peek();
        repaint(view === this.canvas.view ? sheet?.extend(places) : sheet?.end());
      },
      end: ({ time }, isTap) => {
        repaint(this.#sheet.peek()?.end());
        const isSecond = isTap && time - lastTap < doubleTapTime;
        lastTap = isTap && !isSecond ? time : Number.NEGATIVE_INFINITY;
        if (!isSecond) return;
        haptics.light();
        this.canvas.zoomIn(this.canvas.isHome ? 2 : 1);
      },
      drop: () => repaint(this.#sheet.peek()?.drop()),
    };
  }

  /** Draws a part of it on a canvas that counts in the photo's pixels, of which only the region is in need. */
  paint(context: Context, region: Rect, part = this.canvas.part): void {
    const sheet = this.#sheet.peek();
    if (!this.#photos || !sheet || !part) return;
    const { photo, hidden } = this.#photos;
    clipTo(context, part);
    this.#look(context, {
      size: photo.size,
      photo: photo.copy,
      hidden: hidden.copy,
      paintStrokes: () => sheet.paint(context, region),
    });
  }
}

/** To whole pixels: without a GPU, edges between them make all that is drawn there take three times as long. */
function clipTo(context: Context, part: Rect): void {
  const transform = context.getTransform();
  const { a, d, e, f } = transform;
  const [left, top] = [Math.ceil(e + part.left * a - 0.01), Math.ceil(f + part.top * d - 0.01)];
  context.resetTransform();
  context.beginPath();
  context.rect(left, top, Math.floor(e + part.right * a + 0.01) - left, Math.floor(f + part.bottom * d + 0.01) - top);
  context.clip();
  context.setTransform(transform);
}

/** Both, or none. */
async function openBoth(photo: Source, hidden: Source | undefined): Promise<[CanvasPicture, CanvasPicture]> {
  const first = await CanvasPicture.open(photo);
  if (hidden === undefined) return [first, first];
  try {
    return [first, await CanvasPicture.open(hidden)];
  } catch (error) {
    first.close();
    throw error;
  }
}
