import type { JobState } from '../jobs.ts';
import { frameRate } from './frame.ts';

interface Measure {
  from: 'photo' | 'video' | 'words' | 'film';
  seconds: number;
  isHd: boolean;
  isPair: boolean;
}

/** Seconds that a clip takes on a machine with eight processors that does nothing else: before its frames, and for them. */
function usualWork({ from, seconds, isHd, isPair }: Measure): [before: number, frames: number] {
  if (from === 'film') return [2, 0];
  const before = { photo: 2.5, video: 2.5, words: 1.5 }[from] + (isPair ? 1 : 0);
  return [before, seconds * (from === 'video' ? 0.6 : isHd ? 0.55 : 0.4)];
}

/** How many times as long the last clips took here. */
let pace = 1;

/** The app never raises the time that it shows. So it hears more than is likely at first, then what is measured. */
const caution = 1.5;

const secondsSince = (moment = performance.now()): number => (performance.now() - moment) / 1000;

/** A clip on its way. */
export class Making {
  /** How many others come first; unknown before it is in line. */
  ahead: number | undefined;
  readonly #usual: [before: number, frames: number];
  readonly #count: number;
  #begun: number | undefined;
  #firstFrame: number | undefined;
  #drawn = 0;

  constructor(measure: Measure) {
    this.#usual = usualWork(measure);
    this.#count = measure.seconds * frameRate;
  }

  /** Seconds from its beginning to its end. */
  get expected(): number {
    return (this.#usual[0] + this.#usual[1]) * pace * caution;
  }

  begin(): void {
    this.ahead = 0;
    this.#begun = performance.now();
  }

  addFrames(count: number): void {
    this.#firstFrame ??= performance.now();
    this.#drawn += count;
  }

  end(): void {
    pace = (pace + secondsSince(this.#begun) / (this.#usual[0] + this.#usual[1])) / 2;
  }

  get state(): JobState {
    const hasBegun = this.#begun !== undefined;
    const passed = secondsSince(this.#begun);
    const left = hasBegun ? this.#secondsLeft(passed) : this.expected * (1 + (this.ahead ?? 0) / 2);
    return {
      draw_status: hasBegun ? 'RENDERING' : 'WAITING',
      progress: {
        process: passed / (passed + left),
        in_line: this.ahead ?? 0,
        time_left_in_seconds: Math.ceil(left),
      },
    };
  }

  #secondsLeft(passed: number): number {
    const [before, frames] = this.#usual.map((seconds) => seconds * pace * caution) as [number, number];
    if (!this.#drawn) return Math.max(before - passed, 1) + frames;
    const done = Math.min(1, this.#drawn / this.#count);
    // The more frames there are, the more counts how long they took. Joining them takes a second.
    return 1 + (1 - done) * (frames * (1 - done) + secondsSince(this.#firstFrame));
  }
}
