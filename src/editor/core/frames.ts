import { motionTime } from '../../ui/motion';

interface Animation {
  start: number | undefined;
  ms: number;
  step(part: number): void;
}

/** Draws once a frame at most, and moves one thing at a time. */
export class Frames {
  #next = 0;
  #animation: Animation | undefined;
  #isFrozen = false;

  constructor(
    private readonly element: Element,
    private readonly draw: () => void,
  ) {}

  /** Draws with the next frame. */
  ask(): void {
    if (this.#isFrozen) return;
    this.#next ||= requestAnimationFrame((now) => {
      this.#next = 0;
      this.#move(now);
      this.draw();
    });
  }

  /** Runs `step` with each frame, from just above 0 to 1; it takes the place of one that still runs. */
  animate(ms: number, step: (part: number) => void): void {
    this.#animation = { start: undefined, ms: motionTime(this.element, ms), step };
    this.ask();
  }

  /** Leaves everything where it is. */
  stopMoving(): void {
    this.#animation = undefined;
  }

  /** Draws nothing more. */
  freeze(): void {
    this.#isFrozen = true;
    cancelAnimationFrame(this.#next);
  }

  #move(now: number): void {
    const animation = this.#animation;
    if (!animation) return;
    animation.start ??= now - 16;
    const part = Math.min(1, (now - animation.start) / animation.ms);
    if (part === 1) this.#animation = undefined;
    animation.step(part);
    if (this.#animation) this.ask();
  }
}
