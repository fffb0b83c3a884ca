/*
 * Turns what fingers do on the canvas into changes of the stage: its crop window, stickers,
 * doodles, framed photo or view. A finger that comes down picks one Drag by mode, selection and
 * place; later moves go to that Drag until the touch ends or is dropped, so start has to come
 * first. A pinch doesn't use the Drag and picks its target anew each time. Distances on the canvas
 * are divided by the view's scale before they reach anything measured in photo pixels.
 */
import { wholeOf } from '../../platform/rects';
import type { Rect } from '../../platform/window';
import type { Pinch, TouchPoint, TouchReactions } from '../core/touches';
import { fitted, moved, type Point, toPhoto, zoomed } from '../core/view';
import { cropHandleHitTest, dragCropWindow } from './crop-drag';
import type { EditorStage } from './editor-stage';
import { findableScale, handleAt, handlePlace, type Sticker, turnedTo } from './sticker';

/** As wide as this where all of the photo shows. */
const doodleWidth = 3;
/**
 * Counted like the width, where all of the photo shows: if that takes a scale of 0.5, points are
 * kept apart by 4 photo pixels.
 */
const leastDoodleStep = 2;

const minus = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y });
const times = ({ x, y }: Point, factor: number): Point => ({ x: x * factor, y: y * factor });
const plus = (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y });

/** What the one finger does; its place on the canvas decides when it comes down. */
interface Drag {
  move(places: readonly TouchPoint[], to: Point): void;
  end?(): void;
  drop?(): void;
}

/**
 * Has no end of its own, so a tap that began with it still reaches #tap and can select the sticker
 * under the finger.
 */
const noDrag: Drag = { move: () => undefined };

/** Moves something along with the finger. */
function following(start: Point, move: (by: Point) => void): Drag {
  // Hands on only the step since the last move, as the callbacks add it to what is there by then:
  // a finger at 10, 14 and 20 gives 4 and 6.
  let last = start;
  return {
    move(_places, to) {
      move(minus(to, last));
      last = to;
    },
  };
}

/** What fingers do to an artwork on its stage. */
export class EditorTouches implements TouchReactions {
  #drag: Drag | undefined;
  /** Of the canvas when the finger came down. */
  #area: Rect | undefined;

  constructor(private readonly stage: EditorStage) {}

  start(at: TouchPoint): void {
    this.stage.hold();
    this.stage.anchor = at;
    // move compares this by identity. After a change of size the Drag gets no more places, but it
    // still gets its end, so a line keeps the points it had.
    this.#area = this.stage.area;
    this.#drag = this.#dragFrom(at);
  }

  move(places: readonly TouchPoint[], to: Point): void {
    // On a canvas that has changed its size, the finger points elsewhere.
    if (this.stage.area !== this.#area) return;
    this.stage.anchor = to;
    this.#drag?.move(places, to);
  }

  end(at: TouchPoint, isTap: boolean): void {
    // Only a doodle brings its own end. A tap that has begun a line therefore doesn't select
    // anything as well.
    if (this.#drag?.end) this.#drag.end();
    else if (isTap && this.stage.mode !== 'crop') this.#tap(toPhoto(this.stage.sight.shown.view, at));
    this.#drag = undefined;
  }

  drop(): void {
    // Only a doodle has something to drop; a sticker, window or view stays where the finger has
    // brought it.
    this.#drag?.drop?.();
    this.#drag = undefined;
  }

  pinch({ from, to, factor }: Pinch): void {
    const { stage } = this;
    const { view } = stage.sight.shown;
    const by = minus(to, from);
    stage.anchor = to;
    if (stage.selected) {
      const { center, scale } = stage.selected;
      // The sticker grows around its own center, not around the fingers. At a view scale of 0.5,
      // fingers that move by 10 shift it by 20 photo pixels.
      stage.change(stage.selected, {
        center: plus(center, times(by, 1 / view.scale)),
        scale: findableScale(stage.selected, scale * factor, view.scale),
      });
    } else if (stage.isFraming) {
      stage.movePhoto(factor, toPhoto(view, from), times(by, 1 / view.scale));
    } else stage.sight.show({ view: moved(zoomed(view, factor, from), by), dim: 0 });
  }

  rest(): void {
    this.stage.settle();
  }

  /**
   * The first case that fits wins. Outside crop mode a selected sticker takes the drag wherever
   * the finger comes down; in crop mode a finger that misses the edges moves the photo or the
   * view.
   */
  #dragFrom(at: TouchPoint): Drag {
    const { stage } = this;
    const { view, window } = stage.sight.shown;
    const place = toPhoto(view, at);
    if (stage.mode === 'crop') {
      const edges = stage.look.hasHandles ? cropHandleHitTest(window, at) : 0;
      if (edges) return this.#edges(edges, at);
    } else if (stage.selected) return this.#sticker(stage.selected, at);
    // Whoever draws means neither the sticker in the way nor the picture.
    else if (stage.mode === 'doodle') return stage.stickerAt(place) ? noDrag : this.#doodle(place);
    if (stage.isFraming) {
      return following(at, (by) => stage.movePhoto(1, place, times(by, 1 / view.scale)));
    }
    // Reads the view anew at each step. With the view from the start, all steps but the last would
    // be lost.
    return following(at, (by) => stage.sight.show({ view: moved(stage.sight.shown.view, by), dim: 0 }));
  }

  #edges(edges: number, start: Point): Drag {
    const { stage } = this;
    const { view, window: before } = stage.sight.shown;
    return {
      move(_places, to) {
        // Measures the whole way from the start against the window as it was then, so steps that
        // were held back by a limit don't add up.
        const window = dragCropWindow(before, edges, minus(to, start), stage.ratios, stage.room);
        stage.sight.show({ window, view: stage.filling(window, view, view), dim: 0 });
      },
    };
  }

  #sticker(sticker: Sticker, at: Point): Drag {
    const { stage } = this;
    const { view } = stage.sight.shown;
    // The delete and mirror handles move the sticker too when dragged; they act only on a tap.
    if (handleAt(sticker, toPhoto(view, at), view.scale) !== 'turn') {
      return following(at, (by) => stage.change(sticker, { center: plus(sticker.center, times(by, 1 / view.scale)) }));
    }
    // Few fingers come down right on the corner; it keeps its distance.
    const grip = minus(handlePlace(sticker, 'turn'), toPhoto(view, at));
    return {
      move: (_places, to) => stage.change(sticker, turnedTo(sticker, plus(toPhoto(view, to), grip), view.scale)),
    };
  }

  #doodle(start: Point): Drag {
    const { artwork, sight, area } = this.stage;
    // Photo pixels per canvas pixel where the whole photo fits, whatever the zoom is now. At a
    // fitting scale of 0.5 this is 2, and the line is 6 photo pixels wide.
    const pixel = 1 / fitted(wholeOf(artwork.size), area, false).scale;
    const width = doodleWidth * pixel;
    artwork.doodles.start(start, width);
    sight.frames?.ask();
    return {
      move(places) {
        const inPhoto = places.map((place) => toPhoto(sight.shown.view, place));
        artwork.doodles.extend(inPhoto, leastDoodleStep * pixel);
        sight.frames?.ask();
      },
      end() {
        artwork.doodles.end();
        sight.frames?.ask();
      },
      drop() {
        artwork.doodles.drop();
        sight.frames?.ask();
      },
    };
  }

  /**
   * Without a selection there is no handle, and the tap selects what lies under it. A tap on the
   * turn handle leaves the selection alone.
   */
  #tap(place: Point): void {
    const { stage } = this;
    const { selected } = stage;
    const handle = selected && handleAt(selected, place, stage.sight.shown.view.scale);
    if (selected && handle === 'delete') stage.remove(selected);
    else if (selected && handle === 'mirror') stage.change(selected, { isMirrored: !selected.isMirrored });
    else if (handle !== 'turn') stage.select(stage.stickerAt(place));
  }
}
