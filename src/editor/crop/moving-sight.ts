import { type Clock, systemClock } from '../../common/clock';
import type { Off } from '../../common/scope';
import type { Rect } from '../../platform/window';
import type { Frames } from '../core/frames';
import { between, type View } from '../core/view';

/** How the editor shows its picture. */
export interface Sight {
  readonly view: View;
  /** How the photo lies below its frame. */
  readonly photo: View;
  /** The crop window, on the screen. */
  readonly window: Rect;
  /** How dark it is around the crop window, from 0 to 1. */
  readonly dim: number;
}

export const easeOut = (part: number) => 1 - (1 - part) ** 4;
const mix = (from: number, to: number, part: number) => from + (to - from) * part;

const betweenSights = (from: Sight, to: Sight, part: number): Sight => ({
  view: between(from.view, to.view, part),
  photo: between(from.photo, to.photo, part),
  window: {
    left: mix(from.window.left, to.window.left, part),
    top: mix(from.window.top, to.window.top, part),
    right: mix(from.window.right, to.window.right, part),
    bottom: mix(from.window.bottom, to.window.bottom, part),
  },
  dim: mix(from.dim, to.dim, part),
});

/** A sight that goes over into the next one, in a short while. */
export class MovingSight {
  /** Of the screen that it is on. */
  frames: Frames | undefined;
  #shown: Sight;
  /** Where the move ends. */
  #goal: Sight;
  #cancelPlan: Off = () => undefined;

  constructor(
    start: Sight,
    private readonly clock: Clock = systemClock,
  ) {
    this.#shown = this.#goal = start;
  }

  get shown(): Sight {
    return this.#shown;
  }

  get goal(): Sight {
    return this.#goal;
  }

  /** Shows it at once. */
  show(change: Partial<Sight>): void {
    this.frames?.stopMoving();
    this.#goal = this.#shown = { ...this.#shown, ...change };
    this.frames?.ask();
  }

  goTo(change: Partial<Sight>): void {
    const from = this.#shown;
    const to = { ...this.#goal, ...change };
    if (!this.frames) {
      this.show(to);
      return;
    }
    this.#goal = to;
    this.frames.animate(400, (part) => {
      this.#shown = betweenSights(from, to, easeOut(part));
    });
  }

  /** Stays as it is at this moment. */
  hold(): void {
    this.#cancelPlan();
    this.show({});
  }

  /** Ends its move at once, and forgets its plan. */
  arrive(): void {
    this.#cancelPlan();
    this.show(this.#goal);
  }

  /** Does something later, unless a finger comes first. One plan takes the place of another. */
  plan(ms: number, step: () => void): void {
    this.#cancelPlan();
    this.#cancelPlan = this.clock.after(ms, step);
  }
}
