import { failed, type LoadState, loaded, loading } from '../../common/load-state';
import { appLogError } from '../../common/logger';
import type { Disposable, Off } from '../../common/scope';
import { signal } from '../../common/signals';
import type { Source } from '../../platform/pictures';
import type { Rect, Size } from '../../platform/window';
import { CanvasPicture } from '../core/picture';
import { readTouches } from '../core/touches';
import { Artwork, type EditorSnapshot } from './artwork';
import { type CropLook, cropLook } from './crop-overlay';
import { EditorScreen } from './editor-screen';
import { EditorStage, type Mode, type NewSticker } from './editor-stage';
import { EditorTouches } from './editor-touches';
import { anyRatio, type CropRatioRange, isSameRange } from './ratio-range';

interface EditorOptions {
  mode?: Mode;
  range?: CropRatioRange;
  look?: CropLook;
  /** Room around the crop area, at its sides and above and below it, on a canvas of this size. */
  margins?(canvas: Size): { x: number; y: number };
  /** What an earlier editor has made of the photo. */
  snapshot?: EditorSnapshot | undefined;
}

const noMargins = () => ({ x: 0, y: 0 });

/**
 * A photo that is cut, framed, drawn and stuck upon. A page keeps it; a canvas shows it while there is one. Whatever is
 * asked for is told as it will be when the picture has settled, also in the middle of a move, and nothing is told as
 * long as there is no photo.
 */
export class ImageEditor implements Disposable {
  /** The photo's size, once that is there. */
  readonly photo = signal<LoadState<Size>>(loading);
  /** What new frames show of the photo when it doesn't fit, in its pixels. Without it, they show the middle. */
  subject: Rect | undefined;
  readonly #choice: { mode: Mode; range: CropRatioRange };
  readonly #opened: Promise<EditorStage>;
  #stage: EditorStage | undefined;
  #screen: EditorScreen | undefined;
  /** The latest one; what comes of others is too late. */
  #openingFrame: object | undefined;
  #isDisposed = false;

  constructor(source: Source, options: EditorOptions = {}) {
    this.#choice = { mode: options.mode ?? 'normal', range: options.range ?? anyRatio };
    this.#opened = this.#open(source, options);
    // Who exports hears of it; `photo` tells all others.
    this.#opened.catch(() => undefined);
  }

  /** Shows the picture on a canvas and lets fingers change it there. */
  attach(element: HTMLCanvasElement): Off {
    const screen = new EditorScreen(element, {
      resized: (size) => this.#stage?.fillCanvas(size, screen.frames),
      scene: () => this.#stage?.scene,
    });
    this.#screen = screen;
    // Fingers that come before the photo would zoom the page.
    element.style.touchAction = 'none';
    const reader = new AbortController();
    this.#opened.then(
      (stage) => {
        if (reader.signal.aborted) return;
        if (screen.size.width) stage.fillCanvas(screen.size, screen.frames);
        reader.signal.addEventListener('abort', readTouches(element, new EditorTouches(stage), { waits: true }));
      },
      () => undefined,
    );
    return () => {
      reader.abort();
      this.#stage?.leaveCanvas();
      screen.dispose();
    };
  }

  changeEditorMode(mode: Mode): void {
    const previous = this.#choice.mode;
    this.#choice.mode = mode;
    this.#stage?.changeMode(previous);
  }

  setCropRatioRange(range: CropRatioRange): void {
    if (isSameRange(range, this.#choice.range)) return;
    this.#choice.range = range;
    this.resetEditorCrop();
  }

  /** Keeps what the crop window shows. */
  applyEditorCrop(): void {
    this.#applyMode('crop');
  }

  resetEditorCrop(): void {
    if (this.#choice.mode === 'crop') this.#stage?.resetCrop();
  }

  /** Shows all that is kept, as large as the canvas allows. */
  fitEditorView(): void {
    if (this.#choice.mode !== 'crop') this.#stage?.showAll();
  }

  /** What is kept, in the photo's pixels. */
  editorCropRect(): Rect | undefined {
    return this.#stage?.window;
  }

  editorImageSize(): Size | undefined {
    return this.#stage?.artwork.size;
  }

  /** Where on the canvas it is seen. */
  editorShownRect(): Rect | undefined {
    return this.#stage?.shownRect;
  }

  /** How large the photo's pixels are on the screen. */
  get scale(): number | undefined {
    return this.#stage?.sight.shown.view.scale;
  }

  editorHasCrop(): boolean | undefined {
    return this.#stage && !this.#stage.artwork.isWhole(this.#stage.window);
  }

  editorHasDoodle(): boolean | undefined {
    return this.#stage && this.#stage.artwork.doodles.all.length > 0;
  }

  /** Takes the newest doodle back; gives how many are left. */
  undoEditorDoodle(): number {
    const left = this.#stage?.artwork.doodles.undo() ?? 0;
    this.#screen?.frames.ask();
    return left;
  }

  /** What another editor can go on with. */
  requestEditorSnapshot(): EditorSnapshot | undefined {
    return this.#stage?.artwork.snapshot(this.#stage.window);
  }

  /** Fails when its picture can't be opened; the editor then stays as it was. */
  async editorAddSticker(sticker: NewSticker, { isSelected = false, isOnFrame = false } = {}): Promise<void> {
    const stage = await this.#opened;
    const picture = await this.#openPicture(sticker.source);
    stage.place(picture, sticker, isOnFrame);
    if (isSelected) stage.select(stage.artwork.stickers.at(-1));
  }

  editorClearStickers(): void {
    for (const sticker of this.#stage?.artwork.stickers ?? []) this.#stage?.remove(sticker);
  }

  async editorSetupFrame(source: Source | CanvasPicture): Promise<void> {
    const opening = {};
    this.#openingFrame = opening;
    const stage = await this.#opened;
    const frame = await this.#openPicture(source);
    if (opening === this.#openingFrame) stage.setFrame(frame, this.subject);
    else frame.close();
  }

  editorClearFrame(): void {
    this.#openingFrame = undefined;
    this.#stage?.clearFrame();
  }

  /** Keeps the frame and how the photo lies below it. */
  applyEditorFrame(): void {
    this.#applyMode('frame');
  }

  /**
   * What is kept, with all that lies on it: from the photo itself and at its own size, or scaled and cut so that it fills
   * another one. Waits for the photo, and fails when that can't be read.
   */
  async exportEditorImage(size?: Size): Promise<ImageBitmap> {
    const { artwork, window, mode } = await this.#opened;
    return artwork.render(window, mode !== 'crop', size);
  }

  dispose(): void {
    this.#isDisposed = true;
    // Its page may still be on its way out.
    this.#screen?.freeze();
    this.#stage?.dispose();
  }

  async #open(source: Source, { look = cropLook, margins = noMargins, snapshot }: EditorOptions) {
    try {
      const artwork = await Artwork.open(source, snapshot);
      if (this.#isDisposed) artwork.dispose();
      this.#stage = new EditorStage(artwork, this.#choice, look, margins);
      this.photo.value = loaded(artwork.size);
      return this.#stage;
    } catch (error) {
      appLogError('The photo to edit could not be opened', error);
      this.photo.value = failed(error);
      throw error;
    }
  }

  async #openPicture(source: Source | CanvasPicture): Promise<CanvasPicture> {
    const isOpen = source instanceof CanvasPicture;
    const picture = isOpen ? source : await CanvasPicture.open(source, { isTransparent: true });
    if (!this.#isDisposed) return picture;
    picture.close();
    throw new Error('The editor has gone.');
  }

  #applyMode(mode: Mode): void {
    if (this.#choice.mode !== mode) return;
    this.#stage?.apply();
    this.changeEditorMode('normal');
  }
}
