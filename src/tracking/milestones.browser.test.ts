/*
 * Pins down which milestones are told for counts, ad revenue and minutes of use. All three
 * services are replaced by mocks that push into the one list `sent`, so the expectations also fix
 * the order across services. Each test starts with cleared settings and a known launch time, from
 * which the first day is measured.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { clearSettings, settingsStored } from '../../tests/settings';
import { TestClock } from '../common/test-clock';
import { appPrefs } from '../data/settings';
import { secondAnalytics } from '../platform/analytics';
import { attribution } from '../platform/attribution';
import { cloud } from '../platform/cloud';
import { preferences } from '../platform/preferences';
import {
  startOnlineMinutesTimer,
  trackAdRevenueThresholds,
  trackAttributionEvent,
  trackAttributionEventOnce,
  trackCount,
  trackFirstDayValueSteps,
} from './milestones';

const day = 86_400_000;
const installed = Date.UTC(2026, 0, 1);
/**
 * The mocks look this variable up at each call, so a test can start a fresh list by assigning a
 * new array.
 */
let sent: string[];
vi.spyOn(attribution, 'trackEvent').mockImplementation((token) => void sent.push(token));
vi.spyOn(cloud, 'logEvent').mockImplementation((name) => void sent.push(name));
vi.spyOn(secondAnalytics, 'track').mockImplementation((name) => void sent.push(name));

beforeEach(async () => {
  await clearSettings();
  await appPrefs.launchTime.set(installed);
  sent = [];
});

// Each row gives a count, its extra events on the first day and those on later days. A count such
// as 4 has none and tells just the two events that come with every drawn photo.
test.each([
  [1, ['savd01', 'save01'], ['save01']],
  [2, ['AInewuser_AllDraw_x2'], ['AInewuser_AllDraw_x2']],
  [3, ['save03', 'AInewuser_AllDraw_x3'], ['AInewuser_AllDraw_x3']],
  [4, [], []],
  [10, ['savd10', 'save10', 'AInewuser_AllDraw_x10'], ['save10', 'AInewuser_AllDraw_x10']],
  [50, ['save50'], ['save50']],
])('the %i. drawn photo is told as %j on the first day and as %j later', async (count, first, later) => {
  // Exactly 24 hours after the launch time still belongs to the first day; one millisecond more
  // does not.
  for (const [now, milestones] of [
    [installed + day, first],
    [installed + day + 1, later],
  ] as const) {
    sent = [];
    // The first pass leaves the one-time mark of this event behind, which would silence it in the
    // second pass.
    await preferences.remove(`es_AInewuser_AllDraw_x${count}`);
    trackCount('drawnPhotos', count, now);
    // The `AInewuser_` event waits for its mark to be stored, so it arrives last and after
    // `trackCount` has returned.
    await vi.waitFor(() => expect(sent).toEqual(['save00', 'vexa_save_001t_life', ...milestones]));
  }
});

test('saved photos have milestones of their own', () => {
  for (const count of [3, 4]) trackCount('savedPhotosOfDay', count);
  expect(sent).toEqual(['draw00', 'vexa_draw_001t_life', 'draw03', 'draw00', 'vexa_draw_001t_life']);
});

test('an event goes where it has a name, and only once when asked so', async () => {
  trackAttributionEvent('', '');
  trackAttributionEvent('shared', '');
  // The second call comes without waiting for the first, yet the token may go out only once. Its
  // mark is stored under the token itself, as `es_token1`.
  for (let time = 0; time < 2; time++) trackAttributionEventOnce('', 'token1');
  await settingsStored();
  expect(sent).toEqual(['shared', 'token1']);
  expect(preferences.getBool('es_token1')).toBe(true);
});

test('ad revenue is told in whole steps, each once', () => {
  const steps = (key: string, revenue: number, step: number) => {
    sent = [];
    trackAdRevenueThresholds(key, key === '0.45f' ? '' : 'step', revenue, step);
    return sent;
  };
  expect(steps('0.05f', 0.04, 0.05)).toEqual([]);
  // The revenue is a running total: 0.15 holds three steps of 0.05, and 0.2 then adds only the
  // fourth. In floating point 0.15 / 0.05 is slightly below 3, so merely rounding the quotient
  // down would lose a step.
  expect(steps('0.05f', 0.15, 0.05)).toEqual(['step', 'step', 'step']);
  expect(steps('0.05f', 0.2, 0.05)).toEqual(['step']);
  expect(steps('0.45f', 0.95, 0.45)).toEqual(['rev045', 'rev045']);
  expect(steps('0.800f', 0.8, 0.8)).toEqual(['step', 'rev045']);
});

test('ad revenue of the first day is told by the dollar and by four', () => {
  trackFirstDayValueSteps(2.7, installed);
  // The total of 2.7 has told two dollars; 4.1 adds the third and fourth and completes the first
  // step of four. That makes five pairs, or ten entries, and the 100 after the first day adds
  // none.
  trackFirstDayValueSteps(4.1, installed);
  const dollar = ['val100', 'Allvalue_100_24h'];
  expect(sent).toEqual([...dollar, ...dollar, ...dollar, ...dollar, 'val400', 'Allvalue_400_24hnew']);
  trackFirstDayValueSteps(100, installed + day + 1);
  expect(sent).toHaveLength(10);
});

test('minutes of use count over all starts, up to an hour and at most for a day', async () => {
  // Each start gets a clock of its own, so timers from earlier starts do not tick along.
  const start = async (online: number, minutes: number) => {
    const clock = new TestClock();
    void appPrefs.onlineMinutes.set(online);
    startOnlineMinutesTimer(clock);
    await clock.turn(minutes * 60_000);
    return appPrefs.onlineMinutes.get();
  };
  expect(await start(1, 4)).toBe(5);
  // Counting goes one minute past the hour and stops, so ten minutes from 59 give 61. From 70 a
  // single minute is still added.
  expect(await start(59, 10)).toBe(61);
  expect(await start(70, 10)).toBe(71);
  // The negative start keeps the hour limit out of reach, so the day limit shows: 25 hours add
  // only 1440 minutes, and -2000 + 1440 = -560.
  expect(await start(-2000, 25 * 60)).toBe(-560);
  expect(sent).toEqual(['onln03', 'onln05', 'onln60']);
});
