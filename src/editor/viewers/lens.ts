import { clamp } from '../../common/numbers';
import type { Off } from '../../common/scope';
import type { Size } from '../../platform/window';
import { readTouches } from '../core/touches';
import type { Point } from '../core/view';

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

/** Shows in a lens what the finger covers on a canvas, as long as it is down. */
export function followWithLens(canvas: HTMLCanvasElement, lens: HTMLCanvasElement, margins: LensMargins): Off {
  const context = lens.getContext('2d') as CanvasRenderingContext2D;
  let finger: Point | undefined;
  let frame = 0;

  function draw(): void {
    frame = 0;
    lens.hidden = !finger;
    if (!finger) return;
    const area = { width: canvas.clientWidth, height: canvas.clientHeight };
    const { corner, middle } = lensPlace(finger, area, margins);
    lens.style.translate = `${corner.x}px ${corner.y}px`;
    const ratio = canvas.width / area.width;
    const pixels = Math.round(side * ratio);
    if (lens.width !== pixels) lens.width = lens.height = pixels;
    const seen = (side / factor) * ratio;
    context.clearRect(0, 0, pixels, pixels);
    context.drawImage(
      canvas,
      middle.x * ratio - seen / 2,
      middle.y * ratio - seen / 2,
      seen,
      seen,
      0,
      0,
      pixels,
      pixels,
    );
    // The canvas draws when it likes, so the lens looks at it with every frame.
    ask();
  }

  function ask(): void {
    frame ||= requestAnimationFrame(draw);
  }

  function follow(to: Point | undefined): void {
    finger = to;
    ask();
  }

  lens.hidden = true;
  const stop = readTouches(canvas, {
    start: follow,
    move: (places) => follow(places.at(-1)),
    end: () => follow(undefined),
    drop: () => follow(undefined),
  });
  return () => {
    stop();
    cancelAnimationFrame(frame);
  };
}
