import type { Disposable } from '../../../common/scope';
import { computed, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import { keyOf, ToolJob, type ToolJobServices, type ToolOrder } from './tool-job';

/** What the open tool has made, the newest last. The last one is what the user looks at. */
export class ToolJobs implements Disposable {
  readonly #services: ToolJobServices;
  readonly #all: Signal<readonly ToolJob[]> = signal<readonly ToolJob[]>([]);
  /** How it was before the newest job, and before those that failed ahead of it. */
  #before: readonly ToolJob[] = [];
  /** Also those whose place others have taken. */
  readonly #begun = new Set<ToolJob>();
  readonly current: ReadonlySignal<ToolJob | undefined>;
  /** All runs with the choice of the current one. */
  readonly alike: ReadonlySignal<readonly ToolJob[]>;
  readonly isBusy: ReadonlySignal<boolean>;

  constructor(services: ToolJobServices) {
    this.#services = services;
    this.current = computed(() => this.#all.value.at(-1));
    this.alike = computed(() => this.#all.value.filter(({ key }) => key === this.current.value?.key));
    this.isBusy = computed(() => this.current.value?.isOver.value === false);
  }

  /** Shows what the same choice has brought before. Gives false when there is nothing, or it has failed. */
  showAgain(order: ToolOrder): boolean {
    const key = keyOf(order);
    const all = this.#all.peek();
    const same = all.filter((job) => job.key === key);
    if (!same.some(({ hasFailed }) => !hasFailed)) return false;
    this.#all.value = [...all.filter((job) => job.key !== key), ...same];
    return true;
  }

  /** Begins a job in the place of those with the same choice. */
  start(order: ToolOrder): void {
    const key = keyOf(order);
    this.#add(
      order,
      this.#all.peek().filter((job) => job.key !== key),
    );
  }

  /** Runs a job once more, in its place. */
  again(job: ToolJob): void {
    this.#add(
      job.order,
      this.#all.peek().filter((other) => other !== job),
    );
  }

  /** Runs the current choice once more; what it has brought stays beside the new pictures. */
  more(): void {
    const current = this.current.peek();
    if (current) this.#add(current.order, this.#all.peek());
  }

  /** Gives up the job that runs; then all is as it was before it. */
  cancel(): void {
    if (!this.isBusy.peek()) return;
    this.current.peek()?.cancel();
    this.#all.value = this.#before;
  }

  /** A job that has brought nothing gives way to what the same choice had brought before it. */
  forget(job: ToolJob): void {
    const last = this.#before.at(-1);
    const isNewest = this.current.peek() === job && job.draw.state.peek().pictures.length === 0;
    if (isNewest && last?.key === job.key && !last.hasFailed) this.#all.value = this.#before;
  }

  dispose(): void {
    for (const job of this.#begun) job.cancel();
    this.#begun.clear();
    this.#all.value = this.#before = [];
  }

  #add(order: ToolOrder, others: readonly ToolJob[]): void {
    const job = new ToolJob(order, this.#services);
    this.#begun.add(job);
    if (!this.current.peek()?.hasFailed) this.#before = this.#all.peek();
    this.#all.value = [...others, job];
    this.#services.begin(job);
  }
}
