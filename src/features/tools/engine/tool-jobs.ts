import type { Disposable } from '../../../common/scope';
import { computed, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import { keyOf, ToolJob, type ToolJobServices, type ToolOrder, type ToolPicture } from './tool-job';

interface State {
  all: readonly ToolJob[];
  /** How many of them lead to what the user looks at; with 0 that is the photo. */
  place: number;
  /** The one that the user has given up last. */
  givenUp?: ToolJob | undefined;
}

const upTo = (all: readonly ToolJob[]): State => ({ all, place: all.length });

/**
 * What the open tool has made. For most tools the newest is the one that the user looks at; those with a chain let the
 * user go back and forth, and a new step cuts off what lay ahead.
 */
export class ToolJobs implements Disposable {
  readonly #services: ToolJobServices;
  readonly #state: Signal<State> = signal(upTo([]));
  /** How it was before the newest job, and before those that failed ahead of it. */
  #before: State = upTo([]);
  /** Also those whose place others have taken. */
  readonly #begun = new Set<ToolJob>();
  readonly current: ReadonlySignal<ToolJob | undefined>;
  /** All runs with the choice of the current one. */
  readonly alike: ReadonlySignal<readonly ToolJob[]>;
  readonly isBusy: ReadonlySignal<boolean>;
  /** Where the user stands among the steps of a chain. */
  readonly place: ReadonlySignal<number>;
  readonly count: ReadonlySignal<number>;
  /** The step before the current one. */
  readonly previous: ReadonlySignal<ToolJob | undefined>;
  /** The one after it, when the user has gone back. */
  readonly next: ReadonlySignal<ToolJob | undefined>;
  /** What was asked for last and has brought nothing. */
  readonly fruitless: ReadonlySignal<ToolJob | undefined>;

  constructor(services: ToolJobServices) {
    this.#services = services;
    this.place = computed(() => this.#state.value.place);
    this.count = computed(() => this.#state.value.all.length);
    this.current = computed(() => this.#state.value.all[this.place.value - 1]);
    this.previous = computed(() => this.#state.value.all[this.place.value - 2]);
    this.next = computed(() => this.#state.value.all[this.place.value]);
    this.alike = computed(() => this.#state.value.all.filter(({ key }) => key === this.current.value?.key));
    this.isBusy = computed(() => this.current.value?.isOver.value === false);
    this.fruitless = computed(() => {
      const { value } = this.current;
      return this.#state.value.givenUp ?? (value?.pictures[0]?.isLost.value ? value : undefined);
    });
  }

  /** The newest one that has brought a picture. */
  get newest(): ToolJob | undefined {
    return this.#state.peek().all.findLast(({ pictures }) => pictures[0]?.open.peek());
  }

  /** The picture that the next step goes on from; nothing is the photo. */
  get source(): ToolPicture | undefined {
    return this.#reached.at(-1)?.pictures[0];
  }

  /** Shows what the same choice has brought before. Gives false when there is nothing, or it has failed. */
  showAgain(order: ToolOrder): boolean {
    const key = keyOf(order);
    const { all } = this.#state.peek();
    const same = all.filter((job) => job.key === key);
    if (!same.some(({ hasFailed }) => !hasFailed)) return false;
    this.#state.value = upTo([...all.filter((job) => job.key !== key), ...same]);
    return true;
  }

  /** Begins a job in the place of those with the same choice. */
  start(order: ToolOrder): void {
    const key = keyOf(order);
    this.#add(
      order,
      this.#state.peek().all.filter((job) => job.key !== key),
    );
  }

  /** Begins the next step of a chain. */
  goOn(order: ToolOrder): void {
    this.#add(order, this.#reached);
  }

  /** Goes one step of the chain back or forth. */
  go(by: -1 | 1): void {
    const state = this.#state.peek();
    const place = state.place + by;
    if (place >= 0 && place <= state.all.length) this.#state.value = { ...state, place };
  }

  /** Runs a job once more, in its place. */
  again(job: ToolJob): void {
    this.#add(
      job.order,
      this.#state.peek().all.filter((other) => other !== job),
    );
  }

  /** Runs the current choice once more; what it has brought stays beside the new pictures. */
  more(): void {
    const current = this.current.peek();
    if (current) this.#add(current.order, this.#state.peek().all);
  }

  /** Gives up the job that runs; then all is as it was before it. */
  cancel(): void {
    if (!this.isBusy.peek()) return;
    const givenUp = this.current.peek();
    givenUp?.cancel();
    this.#state.value = { ...this.#before, givenUp };
  }

  /**
   * A job that has brought nothing gives way to what the same choice had brought before it. A refused step of a chain gives
   * way to the one before: another try at it would be refused as well.
   */
  forget(job: ToolJob, isRefused = false): void {
    const last = this.#before.all.at(-1);
    const { chain, isPrepared } = job.order.tool;
    if (this.current.peek() !== job || job.draw.state.peek().pictures.length) return;
    const isSame = last?.key === job.key && !last.hasFailed;
    if (chain ? isRefused : isSame || (!last && isPrepared)) this.#state.value = { ...this.#before, givenUp: job };
  }

  dispose(): void {
    for (const job of this.#begun) job.cancel();
    this.#begun.clear();
    this.#state.value = this.#before = upTo([]);
  }

  /** The steps up to the current one. One without a picture leads nowhere, so the next one takes its place. */
  get #reached(): readonly ToolJob[] {
    const { all, place } = this.#state.peek();
    return all.slice(0, this.current.peek()?.pictures[0]?.isLost.peek() ? place - 1 : place);
  }

  #add(order: ToolOrder, others: readonly ToolJob[]): void {
    const job = new ToolJob(order, this.#services);
    this.#begun.add(job);
    if (!this.current.peek()?.hasFailed) this.#before = this.#state.peek();
    this.#state.value = upTo([...others, job]);
    this.#services.begin(job);
  }
}
