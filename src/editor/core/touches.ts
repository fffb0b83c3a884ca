import { systemClock } from '../../common/clock';
import { clamp } from '../../common/numbers';
import type { Off } from '../../common/scope';
import type { Point } from './view';

export interface TouchPoint extends Point {
  /** Milliseconds that never jump. */
  time: number;
}

/** What fingers did since the last time: the picture grows by the factor around `from`, which then lies at `to`. */
export interface Pinch {
  from: Point;
  to: Point;
  factor: number;
}

/** What a canvas does with its touches, in pixels of the canvas on the screen. */
export interface TouchReactions {
  /** One finger has come down. */
  start?(at: TouchPoint): void;
  /** It moves: every place since the last time, oldest first, and where it has led what it drags. */
  move?(places: readonly TouchPoint[], led: Point): void;
  /** It has left. A tap is a touch that did not move. */
  end?(at: TouchPoint, isTap: boolean): void;
  /** What it did since `start` doesn't count: a second finger came, or the system took the touch away. */
  drop?(): void;
  /** Two or more fingers move, or the one that is left of them. */
  pinch?(change: Pinch): void;
  /** The last finger has left. */
  rest?(): void;
}

/** The middle of the fingers and how far they are spread. */
function grip(fingers: readonly Point[]): Point & { spread: number } {
  const x = fingers.reduce((sum, finger) => sum + finger.x, 0) / fingers.length;
  const y = fingers.reduce((sum, finger) => sum + finger.y, 0) / fingers.length;
  const spread = fingers.reduce((sum, finger) => sum + Math.hypot(finger.x - x, finger.y - y), 0) / fingers.length;
  return { x, y, spread };
}

/** A finger that rests still trembles by this much. */
const tremor = 6;
/** So far from its first place, what it drags has caught up with it. */
const catchUp = 30;
/** Of a trackpad's pinch, as a power of e: a real wheel that turns with the Ctrl key tells far more at once. */
const mostPinched = 0.25;

/** Where a finger leads what has waited for it: setting out without a jerk, and soon below it again. */
function led(from: Point, to: Point): Point {
  const way = Math.hypot(to.x - from.x, to.y - from.y);
  if (way >= catchUp) return to;
  const part = way > tremor ? ((way - tremor) / (catchUp - tremor)) * (catchUp / way) : 0;
  return { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part };
}

/**
 * Reads the touches of a canvas: one finger draws or drags, a second one drops what it did and pinches, and nothing is
 * drawn again until all fingers have left. With `waits`, a finger moves nothing before it has left its first place, so
 * that taps shift nothing; without it a mouse may draw, and its other buttons move the picture.
 */
export function readTouches(element: HTMLElement, reactions: TouchReactions, { waits = false } = {}): Off {
  const fingers = new Map<number, TouchPoint>();
  /** Where the one finger came down, as long as there was no second one. */
  let first: TouchPoint | undefined;
  let hasMoved = false;
  let held: TouchPoint[] = [];
  let stopWaiting: Off | undefined;
  const hasOtherButtons = !waits && reactions.pinch !== undefined;

  const read = (event: MouseEvent, box: DOMRect): TouchPoint => ({
    x: event.clientX - box.left,
    y: event.clientY - box.top,
    time: event.timeStamp,
  });

  function drop(): void {
    if (!first) return;
    first = undefined;
    reactions.drop?.();
  }

  function down(event: PointerEvent): void {
    const isOther = event.button !== 0;
    if (isOther && !(hasOtherButtons && event.pointerType === 'mouse')) return;
    stopWaiting?.();
    // A mouse would stop telling when it leaves the canvas; fingers go on by themselves. What lies on it keeps its clicks.
    if (event.pointerType === 'mouse') (event.target as Element).setPointerCapture(event.pointerId);
    const at = read(event, element.getBoundingClientRect());
    // The first finger of all: whatever is still noted here has left without a word.
    if (event.isPrimary) fingers.clear();
    drop();
    fingers.set(event.pointerId, at);
    if (fingers.size > 1 || isOther) return;
    first = at;
    hasMoved = false;
    held = [];
    reactions.start?.(at);
  }

  function move(event: PointerEvent): void {
    if (!fingers.has(event.pointerId)) return;
    const box = element.getBoundingClientRect();
    const at = read(event, box);
    if (first) {
      // The browser gathers what comes within one frame; a quick stroke needs all of it to keep its shape.
      const gathered = event.getCoalescedEvents().map((one) => read(one, box));
      held.push(...(gathered.length ? gathered : [at]));
      hasMoved ||= Math.hypot(at.x - first.x, at.y - first.y) > tremor;
      if (hasMoved || !waits) reactions.move?.(held.splice(0), waits ? led(first, at) : at);
      fingers.set(event.pointerId, at);
      return;
    }
    const from = grip([...fingers.values()]);
    fingers.set(event.pointerId, at);
    const to = grip([...fingers.values()]);
    reactions.pinch?.({ from, to, factor: from.spread > 0 && to.spread > 0 ? to.spread / from.spread : 1 });
  }

  function up(event: PointerEvent): void {
    if (!fingers.delete(event.pointerId)) return;
    if (event.type === 'pointercancel') drop();
    else if (first) {
      first = undefined;
      reactions.end?.(read(event, element.getBoundingClientRect()), !hasMoved);
    }
    if (!fingers.size) reactions.rest?.();
  }

  /** A mouse has no second finger: its wheel pinches. A trackpad sends its own pinches as small turns of a wheel. */
  function roll(event: WheelEvent): void {
    event.preventDefault();
    if (fingers.size || Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
    const at = read(event, element.getBoundingClientRect());
    const power = event.ctrlKey ? clamp(-event.deltaY / 100, -mostPinched, mostPinched) : -event.deltaY / 400;
    reactions.pinch?.({ from: at, to: at, factor: Math.exp(power) });
    stopWaiting?.();
    stopWaiting = systemClock.after(200, () => reactions.rest?.());
  }

  const stop = new AbortController();
  element.style.touchAction = 'none';
  if (reactions.pinch) element.addEventListener('wheel', roll, { passive: false, signal: stop.signal });
  if (hasOtherButtons) element.addEventListener('contextmenu', (event) => event.preventDefault(), stop);
  element.addEventListener('pointerdown', down, stop);
  element.addEventListener('pointermove', move, stop);
  element.addEventListener('pointerup', up, stop);
  element.addEventListener('pointercancel', up, stop);
  // Chromium takes the end of a swipe for a fling, and the next tap, wherever it lands, for the wish to stop it.
  element.addEventListener('touchmove', (event) => event.preventDefault(), { passive: false, signal: stop.signal });
  return () => {
    stop.abort();
    stopWaiting?.();
    fingers.clear();
    drop();
  };
}
