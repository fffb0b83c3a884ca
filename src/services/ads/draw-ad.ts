import type { Clock } from '../../common/clock';
import { appLogError, appLogWarning } from '../../common/logger';
import type { ResultTaskType } from '../../data/photo-draw';
import { appPrefs } from '../../data/settings';
import type { AdScene } from '../../tracking/ad-events';
import { track } from '../../tracking/events';

/** A draw that an ad may be shown with. */
export interface AdWish {
  scene: AdScene;
  /** Of photos; tools have none. */
  taskType?: ResultTaskType;
}

interface WaitingDraw extends AdWish {
  end: AbortSignal;
}

/** So long the user first sees a photo's draw begin. */
const photoDelay = 2000;

/** Shows one ad at a time: draws that begin before it has closed share it. */
export class DrawAds {
  #draws: WaitingDraw[] = [];
  #closed: Promise<void> | undefined;

  constructor(
    private readonly clock: Clock,
    private readonly show: (scene: AdScene, displayed: () => void) => Promise<void>,
  ) {}

  /** Ends when the ad has closed, or when it is clear that there is none. Never fails. */
  showWith(wish: AdWish, end: AbortSignal): Promise<void> {
    this.#draws.push({ ...wish, end });
    this.#closed ??= this.#run(wish).finally(() => {
      this.#draws = [];
      this.#closed = undefined;
    });
    return this.#closed;
  }

  async #run({ scene, taskType }: AdWish): Promise<void> {
    await this.clock.sleep(taskType ? photoDelay : 0);
    // Nobody wants an ad for what they have left.
    if (this.#draws.every(({ end }) => end.aborted)) return;
    const isPhoto = this.#draws.some(({ taskType }) => taskType && taskType !== 'hd');
    try {
      await this.show(scene, () => {
        void appPrefs.adCount.set(appPrefs.adCount.get() + 1);
        if (this.#draws.some(({ taskType }) => taskType === 'main')) void appPrefs.adShowing.set(true);
        if (isPhoto) track('ai_for_inter', { scene: 1, ready: true });
      });
      void appPrefs.adFailureForgiven.set(true);
    } catch (error) {
      const log = appPrefs.adFailureForgiven.get() ? appLogWarning : appLogError;
      log('A draw goes on without an ad', error);
      void appPrefs.adFailureForgiven.set(false);
      if (isPhoto) {
        track('adsnotready_inter');
        track('ai_for_inter', { scene: 1, ready: false });
      }
    }
    void appPrefs.adShowing.set(false);
  }
}
