import { clamp } from '../../common/numbers';
import { hostWindow, type Size } from '../../platform/window';
import { readTouches, type TouchReactions } from '../core/touches';
import type { Point } from '../core/view';
import type { ZoomCanvas } from '../core/zoom-canvas';

const side = 96;
const factor = 1.25;

/** How far the lens stays away from the edges of its canvas. */
export interface LensMargins {
  side: number;
  top: number;
}

/** Where the lens lies, and the middle of what it shows: in the left corner, unless the finger is near that. */
export function lensPlace(finger: Point, area: Size, margins: LensMargins): { corner: Point; middle: Point } {
  const isFar = finger.x - margins.side > 1.5 * side || finger.y - margins.top > 1.5 * side;
  const seen = side / factor / 2;
  return {
    corner: { x: isFar ? margins.side : area.width - side - margins.side, y: margins.top },
    middle: { x: clamp(finger.x, seen, area.width - seen), y: clamp(finger.y, seen, area.height - seen) },
  };
}

/** Shows in a lens what the finger covers on a canvas, as long as it paints. */
export function followWithLens(
  canvas: ZoomCanvas,
  element: HTMLElement,
  lens: HTMLCanvasElement,
  margins: LensMargins,
) {
  const context = lens.getContext('2d') as CanvasRenderingContext2D;
  let finger: Point | undefined;
  let frame = 0;

  function draw(): void {
    frame = 0;
    const area = canvas.photo && canvas.area;
    lens.hidden = !finger || !area;
    if (!finger || !area) return;
    const { corner, middle } = lensPlace(finger, area, margins);
    lens.style.translate = `${corner.x}px ${corner.y}px`;
    context.save();
    context.clearRect(0, 0, lens.width, lens.height);
    context.scale(lens.width / side, lens.width / side);
    canvas.magnify(context, middle, side, factor);
    context.restore();
  }

  function follow(to: Point | undefined): void {
    finger = to;
    frame ||= requestAnimationFrame(draw);
  }

  lens.hidden = true;
  lens.width = lens.height = Math.round(side * hostWindow.metrics().pixelRatio);
  const reactions: TouchReactions = {
    move: (places) => follow(places.at(-1)),
    end: () => follow(undefined),
    drop: () => follow(undefined),
  };
  // Else it would flash with every tap and pinch.
  const stop = readTouches(element, reactions, { waits: true });
  return () => {
    stop();
    cancelAnimationFrame(frame);
  };
}
