import { type Clock, systemClock } from '../common/clock';
import { day } from '../common/days';
import { appPrefs } from '../data/settings';
import { attribution } from '../platform/attribution';
import { cloud } from '../platform/cloud';
import { preferences } from '../platform/preferences';
import type { BareEvent } from './catalog';
import { isFirstTime, track } from './events';

/** What the attribution service calls an event: six small letters and digits of the app's account there. */
type Token = string;

/** What is told when a count is reached. */
interface Milestone {
  event?: BareEvent;
  /** Only on the day of the installation; it goes before the other one. */
  firstDay?: Token;
  always?: Token;
}

interface Count {
  /** Told at every step of the count. */
  each?: { name: string; token: Token };
  at: Record<number, Milestone>;
}

const counts = {
  /** By templates and tools alike. */
  drawnPhotos: {
    each: { name: 'vexa_save_001t_life', token: 'save00' },
    at: {
      1: { firstDay: 'savd01', always: 'save01' },
      2: { event: 'AInewuser_AllDraw_x2' },
      3: { event: 'AInewuser_AllDraw_x3', firstDay: 'save03' },
      5: { event: 'AInewuser_AllDraw_x5', firstDay: 'savd05', always: 'save05' },
      10: { event: 'AInewuser_AllDraw_x10', firstDay: 'savd10', always: 'save10' },
      15: { firstDay: 'savd15', always: 'save15' },
      20: { firstDay: 'savd20', always: 'save20' },
      30: { firstDay: 'savd30', always: 'save30' },
      50: { always: 'save50' },
      75: { always: 'save75' },
      100: { always: 'sav100' },
    },
  },
  savedPhotosOfDay: {
    each: { name: 'vexa_draw_001t_life', token: 'draw00' },
    at: {
      1: { always: 'draw01' },
      2: { always: 'draw02' },
      3: { always: 'draw03' },
      5: { always: 'draw05' },
      10: { always: 'draw10' },
      15: { always: 'draw15' },
      20: { always: 'draw20' },
      30: { always: 'draw30' },
      50: { always: 'draw50' },
    },
  },
  /** Templates that have drawn something for the user. */
  usedStyles: {
    at: {
      2: { always: '2wbc5j' },
      3: { always: 'obky5m' },
      4: { always: '1qlzcr' },
      5: { always: 'nfvxgl' },
      7: { always: 'mb5dm6' },
      10: { always: 'qgnskg' },
    },
  },
  rewardedAds: {
    at: {
      1: { firstDay: 'adsd01' },
      3: { firstDay: 'adsd03', always: 'adsr03' },
      5: { firstDay: 'adsd05', always: 'adsr05' },
      10: { firstDay: 'adsd10', always: 'adsr10' },
      15: { firstDay: 'adsd15' },
      20: { firstDay: 'adsd20', always: 'adsr20' },
      30: { always: 'adsr30' },
      50: { always: 'adsr50' },
      75: { always: 'adsr75' },
      100: { always: 'adr100' },
    },
  },
  /** Over all starts. */
  onlineMinutes: {
    at: {
      3: { always: 'onln03' },
      5: { always: 'onln05' },
      10: { always: 'onln10' },
      20: { always: 'onln20' },
      30: { always: 'onln30' },
      40: { always: 'onln40' },
      50: { always: 'onln50' },
      60: { always: 'onln60' },
    },
  },
} satisfies Record<string, Count>;

/** Steps of the ad revenue on the first day, in dollars. */
const firstDayValues = [
  { step: 1, key: 'All100_24h', name: 'Allvalue_100_24h', token: 'val100' },
  { step: 4, key: 'All400_24h', name: 'Allvalue_400_24hnew', token: 'val400' },
];

/** A second token that some steps of the ad revenue have in common. */
const sharedTokens: Record<string, Token> = {
  '0.45f': 'rev045',
  '0.800f': 'rev045',
  '0.50f': 'rev050',
  '1.000f': 'rev050',
  '0.75f': 'rev075',
  '2.000f': 'rev075',
};

function isFirstDay(now: number): boolean {
  const installed = appPrefs.launchTime.get();
  return installed > 0 && now - installed <= day;
}

/** Tells the advertisers' side that something happened; an empty name or token leaves its service out. */
export function trackAttributionEvent(name: string, token: Token): void {
  if (token) attribution.trackEvent(token, {}, {});
  if (name) cloud.logEvent(name);
}

/** The same, at most once in the life of the installation. */
export function trackAttributionEventOnce(name: string, token: Token): void {
  void isFirstTime(name || token).then((isFirst) => isFirst && trackAttributionEvent(name, token));
}

export const trackStoreMarkAttributionOnce = (): void =>
  trackAttributionEventOnce('vexa_storemark_001t_life', 'store1');

/** Told of every new value of a count, and reports those that mean something. */
export function trackCount(what: keyof typeof counts, value: number, now = Date.now()): void {
  const { each, at }: Count = counts[what];
  if (each) trackAttributionEvent(each.name, each.token);
  const { event, firstDay, always } = at[value] ?? {};
  if (event) track(event);
  if (firstDay && isFirstDay(now)) trackAttributionEvent('', firstDay);
  if (always) trackAttributionEvent('', always);
}

/** How many whole steps a growing value has made since the last call. */
function newSteps(key: string, value: number, step: number): number {
  // In whole millionths, since 0.15 / 0.05 is less than 3.
  const steps = Math.floor(Math.round(value * 1e6) / Math.round(step * 1e6));
  const known = preferences.getInt(key) ?? 0;
  if (steps <= known) return 0;
  void preferences.set(key, steps);
  return steps - known;
}

/** Told of the whole ad revenue whenever it has grown. */
export function trackFirstDayValueSteps(total: number, now = Date.now()): void {
  if (!isFirstDay(now)) return;
  for (const { key, name, token, step } of firstDayValues) {
    for (let left = newSteps(key, total, step); left > 0; left--) trackAttributionEvent(name, token);
  }
}

/** Reports each new step of the ad revenue. The key remembers them, and has a second token in some cases. */
export function trackAdRevenueThresholds(key: string, token: Token, revenue: number, step: number): void {
  for (let left = newSteps(key, revenue, step); left > 0; left--) {
    trackAttributionEvent('', token);
    trackAttributionEvent('', sharedTokens[key] ?? '');
  }
}

/** Counts the minutes of use, at most for a day, until the last milestone is reached. */
export function startOnlineMinutesTimer(clock: Clock = systemClock): void {
  const start = clock.now();
  const end = clock.every(60_000, () => {
    if (clock.now() - start > day) return end();
    const minutes = appPrefs.onlineMinutes.get() + 1;
    void appPrefs.onlineMinutes.set(minutes);
    if (minutes > 60) end();
    else trackCount('onlineMinutes', minutes);
  });
}
