import { clamp } from '../../../../common/numbers';
import { motionTime } from '../../../../ui/motion';
import { goalOf, placeAt, Trail } from './course';

interface SheetOptions {
  /** The share of the sheet that is always in sight. */
  rest: number;
  /** Told at each step how much is in sight. */
  onMove(place: number): void;
  /** The user has let it go to this place. */
  onAim(goal: number): void;
  /** It has come to the place that it was sent to. */
  onArrive(place: number): void;
}

interface Press {
  x: number;
  y: number;
  target: Element;
}

/** Further than this, a finger pulls and doesn't tap. */
const threshold = 6;

/** Moves a sheet with the finger and lets it run on to where it may rest. Nothing is laid out anew on the way. */
export class PulledSheet {
  #place: number;
  #goal: number | undefined;
  #frame = 0;
  /** Ends when the finger leaves. */
  #hand: AbortController | undefined;
  /** Where the finger came down, as long as it may be a tap. */
  #press: Press | undefined;
  #pull: { y: number; place: number; height: number; trail: Trail } | undefined;

  constructor(
    private readonly sheet: HTMLElement,
    private readonly options: SheetOptions,
  ) {
    this.#place = options.rest;
    this.#goal = options.rest;
    this.#show(options.rest);
    sheet.addEventListener('touchmove', this.#keepNextTap, { passive: false });
  }

  /** Chromium takes the end of a pull for a fling, and the next tap, wherever it lands, for the wish to stop it. */
  readonly #keepNextTap = (event: TouchEvent) => {
    if (this.#pull) event.preventDefault();
  };

  /** Sends it to a place, unless it is on its way there or has arrived. */
  aim(goal: number): void {
    if (goal !== this.#goal) this.#go(goal, 0);
  }

  /** A finger comes down on it. From here on it is followed wherever it goes. */
  press({ clientX: x, clientY: y, pointerId, target, isPrimary }: PointerEvent): void {
    if (!isPrimary || !(target instanceof Element) || target.closest('input, textarea')) return;
    this.#press = { x, y, target };
    this.#hand = new AbortController();
    const react = (event: PointerEvent) => {
      if (event.pointerId !== pointerId) return;
      if (event.type === 'pointermove') this.#follow(event);
      else this.#release(event);
    };
    for (const type of ['pointermove', 'pointerup', 'pointercancel'] as const) {
      addEventListener(type, react, { signal: this.#hand.signal });
    }
  }

  #follow(event: PointerEvent): void {
    if (this.#press) this.#begin(this.#press, event);
    if (!this.#pull) return;
    const { y, place, height, trail } = this.#pull;
    const way = y - event.clientY;
    trail.add(way, event.timeStamp);
    this.#show(place + way / height);
  }

  #release({ type, timeStamp }: PointerEvent): void {
    this.#hand?.abort();
    this.#press = undefined;
    if (!this.#pull) return;
    const { height, trail } = this.#pull;
    this.#pull = undefined;
    const speed = type === 'pointerup' ? trail.speed(timeStamp) / height : 0;
    const goal = goalOf(this.#place, speed, this.options.rest);
    this.#go(goal, speed);
    this.options.onAim(goal);
  }

  dispose(): void {
    this.#hand?.abort();
    cancelAnimationFrame(this.#frame);
    this.sheet.removeEventListener('touchmove', this.#keepNextTap);
  }

  #begin({ x, y, target }: Press, { clientX, clientY, pointerId }: PointerEvent): void {
    const [across, up] = [Math.abs(clientX - x), y - clientY];
    if (Math.hypot(across, up) < threshold) return;
    this.#press = undefined;
    // Sideways it turns pages. An open sheet can't go up, and before it goes down the list in it does.
    if (across > Math.abs(up) || (this.#place === 1 && (up > 0 || this.#isScrolled(target)))) return;
    cancelAnimationFrame(this.#frame);
    this.#goal = undefined;
    this.#pull = { y, place: this.#place, height: this.sheet.offsetHeight, trail: new Trail() };
    this.sheet.setPointerCapture(pointerId);
  }

  #isScrolled(inside: Element): boolean {
    if (inside.scrollTop >= 1) return true;
    return inside !== this.sheet && inside.parentElement !== null && this.#isScrolled(inside.parentElement);
  }

  #go(goal: number, speed: number): void {
    cancelAnimationFrame(this.#frame);
    this.#goal = goal;
    const from = this.#place;
    const start = performance.now();
    const second = motionTime(this.sheet, 1000);
    const step = (now: number) => {
      const place = placeAt(from, speed, goal, Math.max(0, now - start) / second);
      const isThere = Math.abs(place - goal) < 0.001;
      this.#show(isThere ? goal : place);
      if (isThere) this.options.onArrive(goal);
      else this.#frame = requestAnimationFrame(step);
    };
    this.#frame = requestAnimationFrame(step);
  }

  #show(place: number): void {
    this.#place = clamp(place, this.options.rest, 1);
    // The page first: it may still measure without making the browser lay it out.
    this.options.onMove(this.#place);
    this.sheet.style.translate = `0 ${100 * (1 - this.#place)}%`;
  }
}
