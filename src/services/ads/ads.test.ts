/*
 * Checks how ads are loaded, retried and waited for, with a clock that the test moves and a
 * service whose events the test speaks. One helper builds the manager over that service and
 * records the second of each load. The first tests read that record; the last table runs showAd on
 * top of the manager and notes how and when its promise settles.
 */
import { expect, test, vi } from 'vitest';
import { TestClock } from '../../common/test-clock';
import type { Ad, AdEvent, AdListener } from '../../platform/ads';
import type { ConnectivityState } from '../../platform/connectivity';
import { AdManager } from './ad-manager';
import { showAd } from './show-ad';

const ad: Ad = { adUnitId: 'unit', networkName: 'network', revenue: 0.02, placement: '' };

/** A service whose every word the test says. */
function standIn(isReady: boolean) {
  const clock = new TestClock(0);
  const loads: number[] = [];
  // This and the next one are replaced as soon as the manager is built, since its constructor
  // registers both callbacks.
  let tell: AdListener = () => {};
  let connect = (_: ConnectivityState) => {};
  const manager = new AdManager({
    clock,
    setListener: (listener) => {
      tell = listener;
    },
    // The constructor loads at once, so the list begins with 0.
    load: () => void loads.push(clock.now() / 1000),
    isReady: async () => isReady,
    onConnectivity(callback) {
      connect = callback;
      return () => {};
    },
  });
  const say = (event: AdEvent) => tell(event, ad, { code: 'NO_FILL', message: event });
  return { clock, loads, manager, say, connect: (state: ConnectivityState) => connect(state) };
}

test('a failed load is tried again, each time twice as late, up to a minute', async () => {
  const { clock, loads, say } = standIn(false);
  // The wait is 2 to the power of the failures so far, with the power capped at 6, so the sixth
  // and the seventh both take 64 s. Added up, the loads come at 2, 6, 14, 30, 62, 126 and 190.
  for (const wait of [2, 4, 8, 16, 32, 64, 64]) {
    say('loadFailed');
    await clock.turn(wait * 1000);
  }
  // A successful load sets the count of failures back, so the next one waits 2 s again: 190 + 2 =
  // 192.
  say('loaded');
  say('loadFailed');
  await clock.turn(2000);
  expect(loads).toEqual([0, 2, 6, 14, 30, 62, 126, 190, 192]);
});

test('offline nothing is loaded, and back online at once', async () => {
  const { clock, loads, say, connect } = standIn(false);
  say('loadFailed');
  // Drops the retry that was due at 2 s, so the minute passes without a load.
  connect('none');
  await clock.turn(60_000);
  connect('other');
  expect(loads).toEqual([0, 60]);
});

test.each([
  [true, 0],
  [false, 1],
])('after an ad, with the next one ready: %s, %i is loaded', async (isReady, count) => {
  const { clock, loads, say } = standIn(isReady);
  say('hidden');
  // Moves no time, but lets the manager's question whether an ad is ready be answered before the
  // loads are counted.
  await clock.turn(0);
  expect(loads.slice(1)).toHaveLength(count);
});

interface Course {
  isReady?: boolean;
  /** What the service says, each a second after the other. */
  events: AdEvent[];
  /**
   * How the promise settled and at which second, or open when it hasn't.
   */
  end: string;
  shown?: number;
}

test.each<[string, Course]>([
  ['one that is there', { isReady: true, events: ['displayed', 'clicked', 'hidden'], end: 'closed at 3' }],
  ['one that comes in time', { events: ['loaded', 'displayed', 'hidden'], end: 'closed at 3' }],
  ['a second one that loads', { events: ['loaded', 'loaded', 'displayed', 'hidden'], end: 'closed at 4' }],
  ['the next one that fails', { events: ['loaded', 'displayed', 'loadFailed', 'hidden'], end: 'closed at 4' }],
  ['one that is looked at for long', { events: ['loaded', 'displayed', ...Array(9).fill('clicked')], end: 'open' }],
  ['none', { events: [], end: 'The ad did not load in time at 3', shown: 0 }],
  ['a failed load', { events: ['loadFailed'], end: 'NO_FILL - loadFailed at 1', shown: 0 }],
  ['one that can not be shown', { events: ['loaded', 'displayFailed'], end: 'NO_FILL - displayFailed at 2' }],
  ['one that never appears', { events: ['loaded'], end: 'The ad did not appear in time at 4' }],
])('an ad is waited for: %s', async (_, { isReady = false, events, end, shown = 1 }) => {
  const { clock, manager, say } = standIn(isReady);
  const present = vi.fn(async () => {});
  let state = 'open';
  const settle = (how: string) => {
    state = `${how} at ${clock.now() / 1000}`;
  };
  // Without a ready ad, 3 s are left for loading. An ad loaded at 1 s starts another 3 s for
  // appearing, so with no further event the promise fails at 4.
  showAd({ ads: manager, clock, present, displayed: () => {} }).then(
    () => settle('closed'),
    (error) => settle(error.message),
  );
  for (const event of events) {
    await clock.turn(1000);
    say(event);
  }
  // Goes well past both waits, so an ad that is still open now has outlived them.
  await clock.turn(10_000);
  expect([state, present.mock.calls.length]).toEqual([end, shown]);
});
