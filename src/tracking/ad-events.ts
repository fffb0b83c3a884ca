import { appPrefs } from '../data/settings';
import type { Ad, AdEvent, AdFailure, AdKind } from '../platform/ads';
import { digests } from '../platform/digests';
import { trackAdRevenue } from './ad-revenue';
import { track } from './events';
import { trackCount } from './milestones';

/** What is drawn while an ad shows, with the number that analytics know it by. */
const scenes = {
  DRAW: 1,
  HD_DRAW: 3,
  makeup: 4,
  muscle: 5,
  expression: 6,
  bodyContour: 7,
  remove: 8,
  enhance: 9,
  inpaint: 10,
};
export type AdScene = keyof typeof scenes;

/** What the service of the ads hands back with every event of the ad. */
export const placementOf = (scene: AdScene): string => JSON.stringify({ scene });

function sceneNumberOf({ placement }: Ad): number | undefined {
  return placement ? scenes[JSON.parse(placement).scene as AdScene] : undefined;
}

type Track = (ad: Ad, failure?: AdFailure) => void;

const loadedAd = ({ networkName, revenue, adUnitId }: Ad) => ({ networkName, revenue, adUnitId });
const interstitial = (ad: Ad) => ({ displayName: 'Interstitial', ...loadedAd(ad), inter_scence: sceneNumberOf(ad) });
const rewarded = (ad: Ad) => ({ displayName: 'Rewarded', ...loadedAd(ad), reward_scence: sceneNumberOf(ad) });
const trouble = (failure?: AdFailure) => ({
  errorCode: failure?.code,
  message: failure?.message,
  failureInfo: failure?.waterfall,
});

const events: Record<AdKind, Partial<Record<AdEvent, Track>>> = {
  interstitial: {
    loaded: (ad) => track('ai_interstitial_onAdLoaded', loadedAd(ad)),
    loadFailed: (_, failure) => track('ai_interstitial_onAdLoadFailed', trouble(failure)),
    displayed: (ad) => track('ai_interstitial_onAdDisplayed', interstitial(ad)),
    displayFailed: (ad) => track('ai_interstitial_onAdDisplayFailed', { inter_scence: sceneNumberOf(ad) }),
    clicked: (ad) => track('ai_interstitial_onAdClicked', interstitial(ad)),
    hidden: (ad) => track('ai_interstitial_onAdHidden', interstitial(ad)),
    revenuePaid(ad) {
      trackAdRevenue(ad);
      track('ai_interstitial_onAdRevenuePaid', interstitial(ad));
    },
  },
  rewarded: {
    loaded: (ad) => track('ai_reward_onAdLoaded', { displayName: 'Rewarded', ...loadedAd(ad) }),
    loadFailed: (_, failure) => track('ai_reward_onAdLoadFailed', trouble(failure)),
    displayed(ad) {
      const count = appPrefs.rewardedAdCount.get() + 1;
      void appPrefs.rewardedAdCount.set(count);
      trackCount('rewardedAds', count);
      track('ai_reward_onAdDisplayed', { ...rewarded(ad), uuid: digests.uuid() });
      track('ai_reward_onRewardedVideoStarted', rewarded(ad));
    },
    displayFailed: (ad, failure) =>
      track('ai_reward_onAdDisplayFailed', { reward_scence: sceneNumberOf(ad), ...trouble(failure) }),
    clicked: (ad) => track('ai_reward_onAdClicked', rewarded(ad)),
    hidden(ad) {
      track('ai_reward_onRewardedVideoCompleted', rewarded(ad));
      track('ai_reward_onAdHidden', rewarded(ad));
    },
    rewarded: (ad) => track('ai_reward_onUserRewarded', rewarded(ad)),
    revenuePaid(ad) {
      trackAdRevenue(ad);
      track('ai_reward_onAdRevenuePaid', rewarded(ad));
    },
  },
};

/** Reports what happens to an ad, in the words of the analytics accounts. */
export const trackAd = (kind: AdKind, event: AdEvent, ad: Ad, failure?: AdFailure): void =>
  events[kind][event]?.(ad, failure);
