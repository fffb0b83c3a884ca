import type { Clock } from '../../common/clock';
import type { AdFailure } from '../../platform/ads';
import type { AdManager } from './ad-manager';

/** So long an ad may take to load, and again to appear. */
const patience = 3000;

interface AdToShow {
  ads: Pick<AdManager, 'isReady' | 'loadNow' | 'listen'>;
  clock: Clock;
  /** Has the loaded ad shown. */
  present(): Promise<void>;
  displayed(): void;
}

/** Shows an ad and waits until it has closed. Rejects when none can be shown. */
export async function showAd({ ads, clock, present, displayed }: AdToShow): Promise<void> {
  const isReady = await ads.isReady();
  return new Promise<void>((resolve, reject) => {
    let isAsked = false;
    let stopWaiting = () => {};

    function wait(what: string): void {
      stopWaiting();
      stopWaiting = clock.after(patience, () => fail(new Error(`The ad did not ${what} in time`)));
    }
    function end(): void {
      stopWaiting();
      off();
    }
    function fail(error: unknown): void {
      end();
      reject(error);
    }
    /** Only once: what loads from now on is the next ad. */
    function show(): void {
      isAsked = true;
      wait('appear');
      present().catch(fail);
    }

    const off = ads.listen((event, _, failure) => {
      if (event === 'loaded' && !isAsked) show();
      if (event === 'loadFailed' && !isAsked) fail(errorOf(failure));
      if (event === 'displayed') {
        stopWaiting();
        displayed();
      }
      if (event === 'displayFailed') fail(errorOf(failure));
      if (event === 'hidden') {
        end();
        resolve();
      }
    });
    if (isReady) show();
    else {
      wait('load');
      ads.loadNow();
    }
  });
}

const errorOf = (failure?: AdFailure): Error => new Error(`${failure?.code} - ${failure?.message}`);
