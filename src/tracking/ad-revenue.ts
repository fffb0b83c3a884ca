import { day } from '../common/days';
import { appPrefs } from '../data/settings';
import type { Ad } from '../platform/ads';
import { attribution } from '../platform/attribution';
import { cloud } from '../platform/cloud';
import { preferences } from '../platform/preferences';
import { trackAdRevenueThresholds, trackAttributionEvent, trackFirstDayValueSteps } from './milestones';

/** Told at every step of so many dollars; each step's name begins with them. */
const firstDaySteps = {
  '0.01f': 'rev001',
  '0.03f': 'rev003',
  '0.05f': 'rev005',
  '0.10f': 'rev010',
  '0.15f': 'rev015',
  '0.20f': 'rev020',
  '0.25f': 'rev025',
  '0.30f': 'rev030',
  '0.45f': '',
  '0.50f': 'rvd050',
  '0.75f': 'rvd075',
  '1.00f': 'rev100',
};
const firstWeekSteps = {
  '0.500f': 'rvw050',
  '0.800f': 'rvw080',
  '1.000f': '',
  '1.500f': 'rvw150',
  '2.000f': 'rvw200',
};
/** Told once, when the revenue has reached so many dollars on the first day. */
const firstDayMarks: readonly [dollars: number, token: string][] = [
  [0.03, 'one003'],
  [0.05, 'one005'],
  [0.1, 'one010'],
  [0.15, 'one015'],
  [0.2, 'one020'],
  [0.3, 'one030'],
  [0.5, 'one050'],
  [1, 'one100'],
];

function trackSteps(steps: Record<string, string>, total: number): void {
  for (const [key, token] of Object.entries(steps)) {
    trackAdRevenueThresholds(key, token, total, Number.parseFloat(key));
  }
}

function trackMark(token: string): void {
  if (preferences.getBool(token)) return;
  void preferences.set(token, true);
  trackAttributionEvent('', token);
}

/** Told of every ad that was paid for. */
export function trackAdRevenue({ networkName, adUnitId, revenue, placement }: Ad, now = Date.now()): void {
  const [source, currency] = ['applovin_max_sdk', 'USD'] as const;
  attribution.trackAdRevenue({ source, revenue, currency, network: networkName, unit: adUnitId, placement });
  const impression = { ad_source: networkName, ad_unit_name: adUnitId, value: revenue, currency };
  cloud.logEvent('ad_impression', { ad_platform: 'appLovin', ...impression });

  // Added up as they are, 0.1 and 0.2 would make a little more than 0.3.
  const total = Math.round((appPrefs.cumulativeAdRevenue.get() + revenue) * 1e9) / 1e9;
  const age = now - appPrefs.launchTime.get();
  trackFirstDayValueSteps(total, now);
  if (age <= day) {
    trackSteps(firstDaySteps, total);
    for (const [dollars, token] of firstDayMarks) if (total >= dollars) trackMark(token);
  }
  if (age < 7 * day) trackSteps(firstWeekSteps, total);
  void appPrefs.cumulativeAdRevenue.set(total);
}
