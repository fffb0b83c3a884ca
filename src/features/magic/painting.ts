import { systemClock } from '../../common/clock';
import type { Disposable } from '../../common/scope';
import { type Signal, signal } from '../../common/signals';
import { uniqueTime } from '../../common/unique-time';
import { temporaryDirectory } from '../../data/directories';
import type { Painting } from '../../data/photo-draw';
import { drawPart } from '../../editor/boards/draw-part';
import { newMagicBoard } from '../../editor/boards/magic-board';
import { markingBrush, renderStrokeMask } from '../../editor/boards/mask-board';
import type { StrokeBoard } from '../../editor/boards/stroke-board';
import type { Brush } from '../../editor/strokes/stroke';
import { files, type Path } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import { sizeOf, wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { capExportSize } from './file-size';

/** The widths that can be chosen. */
export const brushWidths = [8, 16, 24, 32] as const;
const firstWidth = 21;

export type Tool = 'eraser' | 'lasso' | 'brush';
const brushOf = (tool: Tool, width: number): Brush => ({
  ...markingBrush,
  kind: tool === 'lasso' ? 'lasso' : 'line',
  erases: tool === 'eraser',
  width,
});

/** What the painted photo has led to: the files to send, and what it takes to go on painting. */
export interface PaintedPhoto {
  photo: Path;
  size: Size;
  painting: Painting;
}

/** No preview needs more on its photo's longer side. */
const previewSide = 2048;

/** A photo under the magic brush, with the tools that lie beside it. */
export class PhotoPainting implements Disposable {
  readonly board: StrokeBoard;
  /** In the photo's own pixels; nothing until that is there. */
  readonly cut: Signal<Rect | undefined> = signal<Rect | undefined>(undefined);
  readonly tool: Signal<Tool> = signal<Tool>('brush');
  /** The one that was chosen last, for whichever tool. */
  readonly width: Signal<number> = signal(firstWidth);
  /** For a moment after it was chosen. */
  readonly showsWidth: Signal<boolean> = signal(false);
  #hideWidth = () => {};
  readonly #widths: Record<Tool, number> = { eraser: firstWidth, lasso: firstWidth, brush: firstWidth };

  constructor(
    private readonly photo: Path,
    before?: Painting,
  ) {
    this.board = newMagicBoard(photo, before?.strokes);
    this.#takeUp();
    this.board.whenOpen().then(
      ({ photo: { size } }) => this.#show(before?.cut ?? wholeOf(size)),
      () => undefined,
    );
  }

  choose(tool: Tool): void {
    this.tool.value = tool;
    this.#takeUp();
  }

  resize(width: number): void {
    this.width.value = width;
    this.#widths[this.tool.peek()] = width;
    this.#takeUp();
    this.showsWidth.value = true;
    this.#hideWidth();
    this.#hideWidth = systemClock.after(500, () => (this.showsWidth.value = false));
  }

  /** All tools begin on it with the same width. */
  cutTo(cut: Rect): void {
    const width = this.width.peek();
    Object.assign(this.#widths, { eraser: width, lasso: width, brush: width });
    this.#takeUp();
    this.#show(cut);
  }

  /** Makes the files of what is there now. */
  async write(): Promise<PaintedPhoto> {
    const { board } = this;
    const { photo, strokes } = await board.whenOpen();
    const cut = this.cut.peek() ?? wholeOf(photo.size);
    const kept = strokes.history.peek().kept;
    const whole = sizeOf(cut);
    const size = capExportSize(whole);
    const part = Math.min(1, previewSide / Math.max(photo.size.width, photo.size.height));
    const previewSize = { width: Math.ceil(whole.width * part), height: Math.ceil(whole.height * part) };

    const time = uniqueTime();
    const pathOf = (name: string): Path => `${temporaryDirectory()}/magic/${name}_${time}.jpeg`;
    const [mask, preview] = [pathOf('mask'), pathOf('result')];
    const painted = {
      photo: pathOf('cropped'),
      size,
      painting: { photo: this.photo, strokes: kept, cut, mask, preview },
    };
    const write = async (path: Path, picture: Promise<ImageBitmap>) => {
      if (!(await pictures.writeJpeg(await picture, path, 90))) throw new Error(`There is no place for ${path}.`);
    };
    const draw = (picture: ImageBitmap) =>
      drawPart(cut, size, (context) => context.drawImage(picture, 0, 0, photo.size.width, photo.size.height));
    const writing = [
      write(painted.photo, photo.withWhole(draw, Math.max(size.width / whole.width, size.height / whole.height))),
      write(mask, renderStrokeMask(board, cut, size)),
      write(
        preview,
        drawPart(cut, previewSize, (context) => board.paint(context, cut, cut)),
      ),
    ];
    try {
      await Promise.all(writing);
      return painted;
    } catch (error) {
      // None comes after the others have gone.
      await Promise.allSettled(writing);
      await discard(painted);
      throw error;
    }
  }

  dispose(): void {
    this.board.dispose();
  }

  #show(cut: Rect): void {
    this.cut.value = cut;
    this.board.canvas.showPart(cut);
  }

  #takeUp(): void {
    const tool = this.tool.peek();
    this.board.brush = brushOf(tool, this.#widths[tool]);
  }
}

/** Nobody goes on from these files. */
export const discard = ({ photo, painting: { mask, preview } }: PaintedPhoto): Promise<unknown> =>
  Promise.allSettled([photo, mask, preview].map((path) => files.remove(path)));
