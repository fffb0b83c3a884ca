/*
 * Simulates an ad service on the page. Loading and showing report through the listener of the ad's
 * kind, not through their return values, and the other calls are mostly just noted in the journal.
 * `load` marks a kind as ready and `showInterstitial` uses that mark up, so a load has to end
 * before a show can succeed. A listener has to be set before an event happens, since events aren't
 * kept for later.
 */
import { systemClock } from '../common/clock';
import type { Consent } from './cloud';
import { connectivity } from './connectivity';
import { record } from './journal';
import { phoneWindows } from './phone-windows';

export type AdKind = 'interstitial' | 'rewarded';
export type AdEvent =
  'loaded' | 'loadFailed' | 'displayed' | 'displayFailed' | 'clicked' | 'hidden' | 'rewarded' | 'revenuePaid';

export interface Ad {
  adUnitId: string;
  networkName: string;
  /** In US dollars. */
  revenue: number;
  /** As the app gave it when it showed the ad. */
  placement: string;
}

/** Why there is no ad, or no consent form. */
export interface AdFailure {
  code: string;
  message: string;
  /** What each network had answered. */
  waterfall?: string;
}

export type AdListener = (event: AdEvent, ad: Ad, failure?: AdFailure) => void;
interface Unit {
  ad_unit_id: string;
}

interface Ads {
  initialize(options: { plugin_version: string; sdk_key: string }): Promise<unknown>;
  setVerboseLogging(options: { value: false }): void;
  setCreativeDebuggerEnabled(options: { value: false }): void;
  setUserId(options: { value: string }): void;
  /** Each kind has one listener. */
  setListener(kind: AdKind, listener: AdListener): void;
  loadInterstitial(unit: Unit): void;
  loadRewardedAd(unit: Unit): void;
  isInterstitialReady(unit: Unit): Promise<boolean | null>;
  isRewardedAdReady(unit: Unit): Promise<boolean | null>;
  showInterstitial(options: Unit & { placement: string; custom_data: null }): Promise<void>;
  /** There is a consent form for where the user is. */
  hasSupportedCmp(): Promise<boolean | null>;
  /** Asks the user for each consent. */
  showCmpForExistingUser(): Promise<{ consent: Consent } | { failure: AdFailure }>;
}

const listeners = new Map<AdKind, AdListener>();
/**
 * Holds kinds and not ad units: two loads of one kind before a show still leave a single ad.
 */
const ready = new Set<AdKind>();
/**
 * Load events carry an empty placement, because the app names one only when it shows the ad.
 */
const adOf = (adUnitId: string, placement = ''): Ad => ({
  adUnitId,
  networkName: 'stand-in',
  revenue: 0.02,
  placement,
});

async function load(kind: AdKind, { ad_unit_id: unit }: Unit): Promise<void> {
  await systemClock.sleep(500);
  // Asked after the wait, so the network's state at the end of the 500 ms decides, not the state
  // when the load began.
  const isOffline = (await connectivity.current()) === 'none';
  // Marked before the listener hears of it, so that a listener which shows the ad right on
  // `loaded` finds it ready. A failed load leaves an earlier mark in place.
  if (!isOffline) ready.add(kind);
  const failure = { code: 'NETWORK_ERROR', message: 'The device is offline.', waterfall: 'Nobody was asked.' };
  listeners.get(kind)?.(isOffline ? 'loadFailed' : 'loaded', adOf(unit), isOffline ? failure : undefined);
}

export const ads: Ads = {
  initialize: async (options) => record('ads', 'initialize', options),
  setVerboseLogging: (options) => record('ads', 'setVerboseLogging', options),
  setCreativeDebuggerEnabled: (options) => record('ads', 'setCreativeDebuggerEnabled', options),
  setUserId: (options) => record('ads', 'setUserId', options),
  setListener: (kind, listener) => void listeners.set(kind, listener),
  loadInterstitial(unit) {
    record('ads', 'loadInterstitial', unit);
    void load('interstitial', unit);
  },
  loadRewardedAd(unit) {
    record('ads', 'loadRewardedAd', unit);
    void load('rewarded', unit);
  },
  isInterstitialReady: async () => ready.has('interstitial'),
  isRewardedAdReady: async () => ready.has('rewarded'),
  async showInterstitial(options) {
    record('ads', 'showInterstitial', options);
    const ad = adOf(options.ad_unit_id, options.placement);
    // Looks the listener up for each event, so one that is replaced while the ad is open gets the
    // events that follow.
    const tell = (event: AdEvent, failure?: AdFailure) => listeners.get('interstitial')?.(event, ad, failure);
    const tellFailure = (message: string) => tell('displayFailed', { code: 'AD_DISPLAY_FAILED', message });
    // `delete` both checks for the ad and uses it up, so one load allows one show. It runs first,
    // which means that the ad is gone even when there is no window to show it in.
    if (!ready.delete('interstitial') || !phoneWindows.ad) return tellFailure('There is no ad to show.');
    const displayed = () => {
      tell('displayed');
      tell('revenuePaid');
    };
    // Not awaited: the caller's promise resolves while the ad may still be open, and its end
    // arrives as `hidden`, or as `displayFailed` when the window's promise rejects.
    phoneWindows.ad(displayed).then(
      () => tell('hidden'),
      (error) => tellFailure(String(error)),
    );
  },
  async hasSupportedCmp() {
    record('ads', 'hasSupportedCmp');
    return true;
  },
  async showCmpForExistingUser() {
    record('ads', 'showCmpForExistingUser');
    const consent = await phoneWindows.consentForm?.();
    // A consent that refuses everything is still an object, so it counts as an answer; only a
    // missing form or an empty answer becomes a failure.
    return consent ? { consent } : { failure: { code: 'formUnavailable', message: 'The form was not answered.' } };
  },
};
