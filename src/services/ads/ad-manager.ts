import type { Clock } from '../../common/clock';
import type { Off } from '../../common/scope';
import type { AdListener } from '../../platform/ads';
import type { ConnectivityState } from '../../platform/connectivity';

/** Where the ads of one kind come from, and the time and the network that loading them depends on. */
export interface AdSource {
  clock: Clock;
  setListener(listener: AdListener): void;
  load(): void;
  isReady(): Promise<boolean | null>;
  onConnectivity(callback: (state: ConnectivityState) => void): Off;
}

/** Keeps an ad of one kind loaded, as long as the app runs. */
export class AdManager {
  readonly #source: AdSource;
  readonly #listeners = new Set<AdListener>();
  #failures = 0;
  #retry: Off | undefined;

  constructor(source: AdSource) {
    this.#source = source;
    source.setListener((...heard) => this.#hear(...heard));
    source.onConnectivity((state) => (state === 'none' ? this.#dropRetry() : this.loadNow()));
    this.loadNow();
  }

  listen(listener: AdListener): Off {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  isReady = async (): Promise<boolean> => (await this.#source.isReady()) === true;

  /** Asks for an ad, whatever has failed before. */
  loadNow(): void {
    this.#failures = 0;
    this.#dropRetry();
    this.#source.load();
  }

  #hear(...[event, ...about]: Parameters<AdListener>): void {
    for (const listener of [...this.#listeners]) listener(event, ...about);
    if (event === 'loaded') this.#failures = 0;
    if (event === 'loadFailed') this.#retryLater();
    if (event === 'hidden') void this.isReady().then((isReady) => isReady || this.loadNow());
  }

  /** Each time twice as late, up to a minute. */
  #retryLater(): void {
    this.#failures++;
    this.#retry ??= this.#source.clock.after(1000 * 2 ** Math.min(this.#failures, 6), () => {
      this.#retry = undefined;
      this.#source.load();
    });
  }

  #dropRetry(): void {
    this.#retry?.();
    this.#retry = undefined;
  }
}
