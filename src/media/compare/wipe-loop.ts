import type { Visibility } from '../../ui/visibility';
import { cutShort, type Wipe } from './wipe';

/** Runs a wipe while its view is in sight, frame by frame. */
export class WipeLoop {
  /** In sweeps; 0 at rest. */
  #time = 0;
  #frame: number | undefined;

  constructor(
    private readonly wipe: Wipe,
    private readonly draw: (time: number) => void,
  ) {}

  /** Told whenever more or less of the view can be seen. One that has run to its end stays there until it is moved. */
  see(visibility: Visibility): void {
    if (visibility === 'fullyVisible') {
      if (this.#frame === undefined && this.#time === 0) this.#run();
    } else if (visibility === 'invisible' || this.#frame === undefined) {
      this.#stop();
      this.#show(0);
    } else {
      this.#time = cutShort(this.#time, this.wipe);
    }
  }

  #run(): void {
    let last = performance.now();
    const next = (now: number) => {
      const time = this.#time + Math.max(0, now - last) / this.wipe.period;
      last = now;
      this.#frame = requestAnimationFrame(next);
      if (time >= this.wipe.sweeps + 1) this.#stop();
      this.#show(time);
    };
    this.#frame = requestAnimationFrame(next);
  }

  #stop(): void {
    cancelAnimationFrame(this.#frame ?? 0);
    this.#frame = undefined;
  }

  #show(time: number): void {
    this.#time = time;
    this.draw(time);
  }
}
