import type { Off } from '../../common/scope';
import { grownBy, wholeOf } from '../../platform/rects';
import type { Rect } from '../../platform/window';
import type { StrokeBoard } from '../boards/stroke-board';
import { PaintedCanvas } from '../core/painted-canvas';
import { readTouches } from '../core/touches';
import { between, fitted, type Point, rectToPhoto, rectToView, type View } from '../core/view';
import { type CropLook, CropOverlay } from './crop-overlay';
import { dragCut, gripOn } from './cut-drag';
import { easeOut } from './moving-sight';

const look: CropLook = { borderWidth: 1, border: 'inner', cornerWidth: 3, hasHandles: true, hasSideMarks: true };
/** So that fingers can take hold of a box that is as large as the photo. */
const margin = 14;

/** All of a board's photo, with what is painted on it, under a box that fingers drag. */
export class CutBox {
  readonly #overlay = new CropOverlay();
  readonly #photo: Rect;
  #view: View;

  constructor(
    private readonly board: StrokeBoard,
    /** In the photo's pixels. */
    public cut: Rect,
  ) {
    this.#photo = wholeOf(board.canvas.photo ?? { width: 1, height: 1 });
    // From what the board shows of the photo, it glides to all of it.
    this.#view = board.canvas.view;
  }

  /** Lies on the canvas. */
  get shapes(): SVGElement {
    return this.#overlay.element;
  }

  attach(element: HTMLCanvasElement): Off {
    const canvas = new PaintedCanvas(element, {
      resized: (size) => {
        const from = this.#view;
        const home = fitted(this.#photo, grownBy(wholeOf(size), -margin), false);
        canvas.animate(400, (part) => {
          this.#view = between(from, home, easeOut(part));
          this.#show(this.cut);
        });
      },
      paint: (context, region) => {
        context.translate(this.#view.x, this.#view.y);
        context.scale(this.#view.scale, this.#view.scale);
        this.board.paint(context, rectToPhoto(this.#view, region), this.#photo);
      },
    });
    const stopReading = readTouches(element, this.#touches());
    return () => {
      stopReading();
      canvas.dispose();
    };
  }

  #touches() {
    let [edges, start, before]: [number, Point, Rect] = [0, { x: 0, y: 0 }, this.cut];
    return {
      start: (at: Point) => {
        [start, before] = [at, this.cut];
        edges = gripOn(rectToView(this.#view, this.cut), rectToView(this.#view, this.#photo), at);
      },
      move: (_places: unknown, to: Point) => {
        if (!edges) return;
        const { scale } = this.#view;
        this.#show(dragCut(before, edges, { x: (to.x - start.x) / scale, y: (to.y - start.y) / scale }, this.#photo));
      },
    };
  }

  #show(cut: Rect): void {
    this.cut = cut;
    this.#overlay.show(rectToView(this.#view, cut), 0.5, look);
  }
}
