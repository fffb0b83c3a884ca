import type { Clock } from '../../common/clock';
import { computed, type ReadonlySignal, type Signal, signal } from '../../common/signals';
import { ticker } from '../../common/ticker';
import { type Course, follow, type Pace, type ShownProgress, shownAt } from './progress';

const times = new WeakMap<Clock, ReadonlySignal<number>>();

/** All jobs share one timer, which stands still while nobody looks at any of them. */
function timeOf(clock: Clock): ReadonlySignal<number> {
  let time = times.get(clock);
  if (!time) {
    time = ticker(clock, 100);
    times.set(clock, time);
  }
  return time;
}

/** What everything that the backend makes has while it is made: progress that views watch, and a way to end it. */
export class RunningJob {
  readonly progress: ReadonlySignal<ShownProgress>;
  /** Ends everything that runs for the job. */
  readonly end = new AbortController();
  readonly #clock: Clock;
  readonly #course: Signal<Course>;

  constructor(clock: Clock, first: Omit<Course, 'since'>, isRunning: () => boolean = () => true) {
    this.#clock = clock;
    this.#course = signal({ ...first, since: clock.monotonic() });
    const time = timeOf(clock);
    let shown: ShownProgress = this.#course.peek();
    this.progress = computed(() => {
      const course = this.#course.value;
      const next = shownAt(course, isRunning() ? time.value : course.since);
      // The same object for the same values, so that nobody draws them again.
      if (next.fraction !== shown.fraction || next.secondsLeft !== shown.secondsLeft || next.inLine !== shown.inLine) {
        shown = next;
      }
      return shown;
    });
  }

  /** What is true now, also while nobody watches. */
  get now(): ShownProgress {
    return shownAt(this.#course.peek(), this.#clock.monotonic());
  }

  get pace(): Pace {
    return this.#course.peek().pace;
  }

  /** Begins anew, where the given progress stands. */
  setCourse(course: Omit<Course, 'since'>): void {
    this.#course.value = { ...course, since: this.#clock.monotonic() };
  }

  /** Takes in an answer; the pace may depend on what is then shown. */
  follow(answer: Parameters<typeof follow>[1], paceFrom: (shown: ShownProgress) => Pace): void {
    this.#course.value = follow(this.#course.peek(), answer, this.#clock.monotonic(), paceFrom);
  }

  /** Lets the progress run to its end at this pace, and waits for that. */
  async fill(paceFrom: (shown: ShownProgress) => Pace): Promise<void> {
    const shown = this.now;
    const pace = { ...paceFrom(shown), limit: 1 };
    this.setCourse({ ...shown, pace });
    await this.#clock.sleep(Math.ceil((1 - shown.fraction) * 1000 * pace.every), this.end.signal);
  }
}
