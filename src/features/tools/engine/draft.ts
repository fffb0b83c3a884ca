import type { Disposable } from '../../../common/scope';
import { computed, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import type { ToolChoice } from './tool';
import type { ToolJob } from './tool-job';
import type { ToolJobs } from './tool-jobs';

/**
 * What the user writes for the next step of a chain. While an earlier picture is seen, it is what has led on from there,
 * and what was being written waits at the chain's end. What has brought nothing stands there again.
 */
export class Draft<Choice extends ToolChoice> implements Disposable {
  readonly value: ReadonlySignal<Choice>;
  readonly #waiting: Signal<Choice | undefined>;
  /** Written anew in the place of the words that a step was made with. */
  readonly #rewritten: Signal<ReadonlyMap<ToolJob, Choice>> = signal<ReadonlyMap<ToolJob, Choice>>(new Map());

  constructor(
    private readonly jobs: ToolJobs,
    empty: Choice,
    first?: Choice,
  ) {
    this.#waiting = signal(first);
    this.value = computed(() => {
      const next = jobs.next.value;
      if (next) return this.#rewritten.value.get(next) ?? (next.order.choice as Choice);
      return this.#waiting.value ?? (jobs.fruitless.value?.order.choice as Choice | undefined) ?? empty;
    });
  }

  write(changes: Partial<Choice>): void {
    const choice = { ...this.value.peek(), ...changes };
    const next = this.jobs.next.peek();
    if (next) this.#rewritten.value = new Map(this.#rewritten.peek()).set(next, choice);
    else this.#waiting.value = choice;
  }

  /** Gives what is to be sent now; with it the field is empty. */
  take(): Choice {
    const choice = this.value.peek();
    if (!this.jobs.next.peek()) this.#waiting.value = undefined;
    return choice;
  }

  dispose(): void {
    this.#waiting.value = undefined;
  }
}
