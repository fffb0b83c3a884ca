import { beforeEach, expect, test, vi } from 'vitest';
import { clearSettings } from '../../tests/settings';
import { TestClock } from '../common/test-clock';
import { appPrefs } from '../data/settings';
import { hostWindow, type LifecycleState } from '../platform/window';
import { SessionTracker } from './session';

const minute = 60_000;
let clock: TestClock;
let live: (state: LifecycleState) => void;
vi.spyOn(hostWindow, 'onLifecycle').mockImplementation((callback) => {
  live = callback;
  return () => undefined;
});

beforeEach(async () => {
  clock = new TestClock();
  await clearSettings();
});

async function startApp() {
  const tracker = new SessionTracker(clock);
  await tracker.start();
  return tracker;
}

test('the first session has the number 1 and an id of its own', async () => {
  const { current } = await startApp();
  expect(current.value).toEqual({ number: 1, id: expect.stringMatching(/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/) });
  expect(appPrefs.sessionCount.get()).toBe(1);
});

test.each([
  ['a start after 5 minutes', 5 * minute, 3],
  ['a start a moment later', 5 * minute + 1, 4],
  ['a start with the clock set back', -minute, 3],
])('%s', async (_, pause, number) => {
  void appPrefs.sessionCount.set(3);
  void appPrefs.sessionLastId.set('last');
  void appPrefs.sessionLastActiveTime.set(clock.now() - pause);
  const { current } = await startApp();
  expect(current.value?.number).toBe(number);
  expect(current.value?.id === 'last').toBe(number === 3);
});

test('goes on while the app is used and after a short break; a long one ends it', async () => {
  const { current } = await startApp();
  await clock.turn(20 * minute);
  expect(appPrefs.sessionLastActiveTime.get()).toBe(clock.now());
  const numberAfter = async (pause: number) => {
    live('paused');
    await clock.turn(pause);
    live('resumed');
    return current.value?.number;
  };
  expect([await numberAfter(minute), await numberAfter(6 * minute), await numberAfter(minute)]).toEqual([1, 2, 2]);
});
