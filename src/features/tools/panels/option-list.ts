import { failed, type LoadState, loaded, loading } from '../../../common/load-state';
import { appLogWarning } from '../../../common/logger';
import { type ReadonlySignal, type Signal, signal } from '../../../common/signals';

/** What a tool offers, as the backend has it. It is fetched with the first look at it, and stays. */
export class OptionList<Option> {
  readonly #fetch: () => Promise<readonly Option[]>;
  readonly #state: Signal<LoadState<readonly Option[]>> = signal<LoadState<readonly Option[]>>(loading);
  #isFetching = false;

  constructor(fetch: () => Promise<readonly Option[]>) {
    this.#fetch = fetch;
  }

  get state(): ReadonlySignal<LoadState<readonly Option[]>> {
    return this.#state;
  }

  /** Does nothing when it is there or on its way; after a failure it tries again. */
  async load(): Promise<void> {
    if (this.#isFetching || this.#state.peek().kind === 'loaded') return;
    this.#isFetching = true;
    this.#state.value = loading;
    try {
      this.#state.value = loaded(await this.#fetch());
    } catch (error) {
      appLogWarning('The options of a tool did not come', error);
      this.#state.value = failed(error);
    }
    this.#isFetching = false;
  }
}
