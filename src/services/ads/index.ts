/*
 * Starts the ad service, keeps a rewarded and an interstitial ad loaded, and shows interstitials
 * while something is drawn. Starting builds a manager for each kind and hands the interstitial one
 * to the draw ads, which go through it whenever a draw asks for an ad. The switch for the user's
 * ads is looked at with each draw, not at the start.
 */
import { systemClock } from '../../common/clock';
import { appLogError, appLogInfo } from '../../common/logger';
import { computed } from '../../common/signals';
import { appPrefs } from '../../data/settings';
import { appState } from '../../net/app-state';
import { type AdKind, ads } from '../../platform/ads';
import { buildSetting } from '../../platform/build-settings';
import { connectivity } from '../../platform/connectivity';
import { placementOf, trackAd } from '../../tracking/ad-events';
import { AdManager } from './ad-manager';
import { type AdWish, DrawAds } from './draw-ad';
import { showAd } from './show-ad';

export type { AdWish } from './draw-ad';

/**
 * Undefined until the start has got past the initialization; a draw that asks before then gets
 * undefined and has nothing to wait for.
 */
let drawAds: DrawAds | undefined;

export async function startAds(): Promise<void> {
  // A failure is logged and turned into a normal result, so the managers are built and ask for ads
  // all the same.
  const configuration = await ads
    .initialize({ plugin_version: buildSetting('ADS_VERSION'), sdk_key: buildSetting('ADS_KEY') })
    .catch((error) => appLogError('The ads did not start', error));
  ads.setVerboseLogging({ value: false });
  ads.setCreativeDebuggerEnabled({ value: false });
  ads.setUserId({ value: appPrefs.deviceId.get() ?? '' });

  const rewarded = { ad_unit_id: buildSetting('ADS_REWARDED_UNIT') };
  // The returned manager isn't needed here: it keeps loading by itself through the callbacks it
  // has registered.
  startManager('rewarded', {
    load: () => ads.loadRewardedAd(rewarded),
    isReady: () => ads.isRewardedAdReady(rewarded),
  });
  const unit = { ad_unit_id: buildSetting('ADS_INTERSTITIAL_UNIT') };
  const interstitials = startManager('interstitial', {
    load: () => ads.loadInterstitial(unit),
    isReady: () => ads.isInterstitialReady(unit),
  });
  // The scene is turned into the placement anew for each ad, while the unit stays the same.
  drawAds = new DrawAds(systemClock, (scene, displayed) => {
    const present = () => ads.showInterstitial({ ...unit, placement: placementOf(scene), custom_data: null });
    return showAd({ ads: interstitials, clock: systemClock, present, displayed });
  });
  appLogInfo(`Ads initialized: ${JSON.stringify(configuration)}`);
}

/**
 * The kind decides which events the manager hears, the calls which ads it loads. Both must belong
 * together, or it would answer the events of one kind by loading the other.
 */
function startManager(kind: AdKind, calls: { load(): void; isReady(): Promise<boolean | null> }): AdManager {
  const manager = new AdManager({
    ...calls,
    clock: systemClock,
    setListener: (listener) => ads.setListener(kind, listener),
    onConnectivity: connectivity.onChange,
  });
  // Tracking listens to the manager, next to whoever is waiting for an ad, because the manager
  // passes each event on to all its listeners.
  manager.listen((...heard) => trackAd(kind, ...heard));
  return manager;
}

/** Ads are switched off for this user. */
export const isAdSkipped = computed(() => !appState.adSwitch.value);

/** Shows an ad while something is drawn, and ends when that has closed. Gives nothing when ads are switched off. */
export const showDrawAd = (wish: AdWish, end: AbortSignal): Promise<void> | undefined =>
  isAdSkipped.peek() ? undefined : drawAds?.showWith(wish, end);
