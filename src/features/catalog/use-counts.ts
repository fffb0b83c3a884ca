import { failed, type LoadState, loaded, loadedValue, loading } from '../../common/load-state';
import { appLogError } from '../../common/logger';
import { type ReadonlySignal, type Signal, signal } from '../../common/signals';

type Count = Signal<LoadState<number>>;

interface CountSources {
  one(id: number): Promise<number>;
  many(ids: readonly number[]): Promise<ReadonlyMap<number, number>>;
}

/** How often templates have been used. Each is asked for once, however many pages show it. */
export class UseCounts {
  readonly #counts = new Map<number, Count>();

  constructor(private readonly sources: CountSources) {}

  of(id: number): ReadonlySignal<LoadState<number>> {
    const known = this.#counts.get(id);
    if (known) return known;
    const count = this.#add(id);
    this.sources.one(id).then(
      (value) => {
        count.value = loaded(value);
      },
      (error) => {
        count.value = failed(error);
        this.#forget(id, count);
      },
    );
    return count;
  }

  /** The sum for several templates; those not known yet are asked for in one request. */
  totalOf(ids: readonly number[]): ReadonlySignal<LoadState<number>> {
    const total: Count = signal(loading);
    const counts = new Map([...new Set(ids)].map((id) => [id, this.#counts.get(id) ?? this.#add(id)]));
    const missing = [...counts].filter(([, count]) => count.peek().kind !== 'loaded');
    void this.#fill(new Map(missing)).then(
      () => {
        total.value = loaded([...counts.values()].reduce((sum, count) => sum + (loadedValue(count.peek()) ?? 0), 0));
      },
      (error) => {
        appLogError('The use counts were not loaded', error);
        total.value = failed(error);
      },
    );
    return total;
  }

  async #fill(missing: ReadonlyMap<number, Count>): Promise<void> {
    if (!missing.size) return;
    let problem: unknown = new Error('The answer left it out.');
    try {
      for (const [id, value] of await this.sources.many([...missing.keys()])) {
        const count = missing.get(id);
        if (count) count.value = loaded(value);
      }
    } catch (error) {
      problem = error;
      throw error;
    } finally {
      for (const [id, count] of missing) {
        if (count.peek().kind === 'loaded') continue;
        count.value = failed(problem);
        // Its next use asks again.
        this.#forget(id, count);
      }
    }
  }

  #add(id: number): Count {
    const count: Count = signal(loading);
    this.#counts.set(id, count);
    return count;
  }

  #forget(id: number, count: Count): void {
    if (this.#counts.get(id) === count) this.#counts.delete(id);
  }
}
