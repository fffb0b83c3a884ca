import { signal } from '../../common/signals';
import { graphicsLosses } from '../../platform/graphics';
import { clipped, grownBy, wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { around, type Point } from '../core/view';
import { boundsOf, drawStroke, reachOf } from './draw-stroke';
import type { Context } from './line';
import { SoftLine } from './soft-line';
import { type Brush, extended, finished, type Stroke } from './stroke';

/** What can be taken back, oldest first, and what was, newest last. */
export interface StrokeHistory {
  readonly kept: readonly Stroke[];
  readonly undone: readonly Stroke[];
}

const bytesForSteps = 48 * 2 ** 20;
/** Every so many strokes the picture is kept: of small ones, each. */
const stepOf = (picture: OffscreenCanvas): number => (bytesOf(picture) < 2 ** 20 ? 1 : 3);
const bytesOf = ({ width, height }: Size): number => width * height * 4;

/**
 * The strokes on a photo. Finished ones are kept as a picture too, so that a hundred cost no more than one, and so are
 * some earlier states of it, so that going back draws few of them anew.
 */
export class StrokeSheet {
  readonly history = signal<StrokeHistory>({ kept: [], undone: [] });
  #growing: { stroke: Stroke; softLine: SoftLine | undefined } | undefined;
  /** With all strokes that are kept; none while there are none. */
  #picture: OffscreenCanvas | undefined;
  /** By the number of their strokes. */
  readonly #earlier = new Map<number, OffscreenCanvas>();
  #losses = graphicsLosses.peek();

  constructor(
    private readonly photo: Size,
    private readonly color: string,
    /** Of the picture of all strokes. It has fewer pixels where soft strokes need no more. */
    private readonly pictureSize: Size,
  ) {}

  /** A stroke begins; it is looked at within a part of the photo only. */
  start(brush: Brush, at: Point, seen: Rect): void {
    const softLine = brush.kind === 'soft' ? new SoftLine(brush, this.color, clipped(seen, this.photo)) : undefined;
    this.#growing = { stroke: extended({ brush, points: [] }, [at]), softLine };
  }

  /** Gives the region that has changed. */
  extend(places: readonly Point[]): Rect | undefined {
    const growing = this.#growing;
    if (!growing) return undefined;
    const old = growing.stroke.points.length;
    growing.stroke = extended(growing.stroke, places);
    const { points } = growing.stroke;
    if (points.length === old) return undefined;
    const region = around(points.slice(Math.max(0, old - 3)), reachOf(growing.stroke));
    growing.softLine?.update(growing.stroke, region);
    return region;
  }

  /** Keeps the stroke, if it is one. Gives the region that has changed. */
  end(): Rect | undefined {
    const growing = this.#growing?.stroke;
    const stroke = growing && finished(growing);
    this.#growing = undefined;
    if (stroke) this.#add(stroke);
    return growing && this.#areaOf(growing);
  }

  /** Swaps what is painted and what is free; twice in a row is as good as never. Gives the region that has changed. */
  invert(): Rect | undefined {
    if (this.history.peek().kept.at(-1)?.brush.kind === 'inversion') return this.undo();
    const { width, height } = this.photo;
    this.#add({
      brush: { kind: 'inversion', erases: false, width: 0, opacity: 1 },
      points: [
        { x: 0, y: 0 },
        { x: width, y: height },
      ],
    });
    return wholeOf(this.photo);
  }

  /** Forgets the stroke that is being drawn. Gives the region that has changed. */
  drop(): Rect | undefined {
    const stroke = this.#growing?.stroke;
    this.#growing = undefined;
    return stroke && this.#areaOf(stroke);
  }

  /** Takes the newest stroke back. Gives the region that has changed. */
  undo(): Rect | undefined {
    const { kept, undone } = this.history.peek();
    const stroke = kept.at(-1);
    if (stroke) this.#show({ kept: kept.slice(0, -1), undone: [...undone, stroke] });
    return stroke && this.#areaOf(stroke);
  }

  redo(): Rect | undefined {
    const { kept, undone } = this.history.peek();
    const stroke = undone.at(-1);
    if (stroke) this.#show({ kept: [...kept, stroke], undone: undone.slice(0, -1) });
    return stroke && this.#areaOf(stroke);
  }

  #add(stroke: Stroke): void {
    const { kept } = this.history.peek();
    for (const count of this.#earlier.keys()) if (count > kept.length) this.#earlier.delete(count);
    this.#show({ kept: [...kept, stroke], undone: [] });
  }

  /** All that changes with a stroke: the pixels at its edge run out into those beside them when they are enlarged. */
  #areaOf(stroke: Stroke): Rect {
    return grownBy(boundsOf(stroke), (2 * this.photo.width) / this.pictureSize.width);
  }

  /** Draws all strokes anew. */
  #redraw(): void {
    this.#losses = graphicsLosses.peek();
    const history = this.history.peek();
    this.#picture = undefined;
    this.#earlier.clear();
    this.#show(history, 0);
  }

  restore(strokes: readonly Stroke[]): void {
    this.#picture = undefined;
    this.#earlier.clear();
    this.#growing = undefined;
    this.history.value = { kept: [], undone: [] };
    this.#show({ kept: strokes, undone: [] });
  }

  /** For the screen. */
  paint(context: Context, region: Rect): void {
    if (this.#losses !== graphicsLosses.peek()) this.#redraw();
    const { width, height } = this.photo;
    if (this.#picture) context.drawImage(this.#picture, 0, 0, width, height);
    // Less is none yet: a dot would come and go with every tap and pinch.
    if (!this.#growing || this.#growing.stroke.points.length < 3) return;
    const { stroke, softLine } = this.#growing;
    drawStroke(context, stroke, this.color, this.photo, { region, softLine });
  }

  /** For a picture of its own, where each stroke is drawn at that one's size. */
  paintSharp(context: Context, color = this.color): void {
    for (const stroke of this.history.peek().kept) drawStroke(context, stroke, color, this.photo);
  }

  /** Brings the picture to a new state, from the nearest one that is there. */
  #show(history: StrokeHistory, drawn = this.history.peek().kept.length): void {
    const { kept } = history;
    let count = Math.max(0, ...[...this.#earlier.keys(), drawn].filter((one) => one <= kept.length));
    if (count !== drawn) this.#picture = this.#earlier.get(count);
    for (const stroke of kept.slice(count)) {
      const picture = this.#pictureFor(stroke);
      const context = contextOf(picture);
      context.setTransform(picture.width / this.photo.width, 0, 0, picture.height / this.photo.height, 0, 0);
      drawStroke(context, stroke, this.color, this.photo);
      count++;
      if (count % stepOf(picture) === 0 && !this.#earlier.has(count)) this.#keep(count, picture, kept.length);
    }
    this.history.value = history;
  }

  /** A picture to draw one more stroke on. Its size is halved as often as a soft one allows, so that it seldom grows. */
  #pictureFor({ brush }: Stroke): OffscreenCanvas {
    const { width, height } = this.pictureSize;
    const part = brush.kind === 'soft' ? (SoftLine.scale(brush) * this.photo.width) / width : 1;
    const scale = 2 ** Math.min(0, Math.round(Math.log2(part)));
    const size = { width: Math.ceil(width * scale), height: Math.ceil(height * scale) };
    const picture = this.#picture;
    if (!picture || picture.width < size.width) this.#picture = copied(picture, size);
    else if ([...this.#earlier.values()].includes(picture)) this.#picture = copied(picture, picture);
    return this.#picture as OffscreenCanvas;
  }

  /** What lies furthest from where the user is goes first when there is too much. */
  #keep(count: number, picture: OffscreenCanvas, now: number): void {
    this.#earlier.set(count, picture);
    const bytes = () => [...this.#earlier.values()].reduce((sum, earlier) => sum + bytesOf(earlier), 0);
    while (this.#earlier.size > 1 && bytes() > bytesForSteps) {
      const far = [...this.#earlier.keys()].reduce((a, b) => (Math.abs(a - now) >= Math.abs(b - now) ? a : b));
      this.#earlier.delete(far);
    }
  }
}

const contextOf = (canvas: OffscreenCanvas) => canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;

function copied(picture: OffscreenCanvas | undefined, { width, height }: Size): OffscreenCanvas {
  const copy = new OffscreenCanvas(width, height);
  if (picture) contextOf(copy).drawImage(picture, 0, 0, width, height);
  return copy;
}
