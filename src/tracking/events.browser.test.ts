/*
 * Checks how often `track` lets an event through and what reaches the analytics services, with the
 * marks kept in real preferences. One spy on the second service is shared by the whole file, so
 * settings and recorded calls are cleared before each test. Events with a limiting prefix go out
 * only after their mark is stored, so those tests wait; the others are sent before `track`
 * returns.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clearSettings, settingsStored } from '../../tests/settings';
import { mainAnalytics, secondAnalytics } from '../platform/analytics';
import { preferences } from '../platform/preferences';
import { setAnalyticsSuperProperties, track } from './events';

const sent = vi.spyOn(secondAnalytics, 'track');
const names = () => sent.mock.calls.map(([name]) => name);

beforeEach(async () => {
  await clearSettings();
  sent.mockClear();
});
afterEach(() => vi.useRealTimers());

test('sends an event as often as its name allows, also when it is reported twice at once', async () => {
  for (let day = 0; day < 2; day++) {
    // Only `Date` is faked, so the timers that storage and waiting may need keep running.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 0, 1 + day, 23, 59) });
    for (let time = 0; time < 2; time++) {
      track('AInewuser_drawsuccess', { model_id: 7 });
      track('NU_Hair_save');
      track('AIDAUuser_dressup_save');
      track('dressup_save');
    }
    await settingsStored();
  }
  // Over two days the daily event comes twice, the two one-time events once each, and the
  // unlimited one 2 × 2 = 4 times. Sorting is needed because unlimited events overtake those that
  // wait for storage.
  expect(names().sort()).toEqual([
    ...['AIDAUuser_dressup_save', 'AIDAUuser_dressup_save', 'AInewuser_drawsuccess', 'NU_Hair_save'],
    ...Array(4).fill('dressup_save'),
  ]);
  expect(sent).toHaveBeenCalledWith('AInewuser_drawsuccess', { model_id: 7 });
  expect(preferences.getText('es_time_AIDAUuser_dressup_save')).toBe('2026-01-02 23:59:00.000');
});

test('a mark that is no time counts as another day', async () => {
  // This text parses to an invalid date, just as a missing mark does, and `isFirstToday` holds an
  // event back only when the day difference is exactly 0.
  await preferences.set('es_time_AIDAUuser_dressup_save', 'yesterday');
  track('AIDAUuser_dressup_save');
  await vi.waitFor(() => expect(names()).toEqual(['AIDAUuser_dressup_save']));
});

test('an event that must not come twice stays away when that can not be stored', async () => {
  const set = vi.spyOn(preferences, 'set').mockResolvedValueOnce(false);
  track('AInewuser_openapp');
  // An empty list proves nothing until the check has got past loading and tried to store its mark.
  await vi.waitFor(() => expect(set).toHaveBeenCalled());
  await settingsStored();
  expect(names()).toEqual([]);
});

test('both services get what is known of an event', () => {
  const main = vi.spyOn(mainAnalytics, 'track');
  track('apply_setup', { config_code: undefined, is_attribution: true, is_default: false, current_route: '/' });
  const params = { is_attribution: true, is_default: false, current_route: '/' };
  expect([main.mock.calls, sent.mock.calls]).toEqual([[['apply_setup', params]], [['apply_setup', params]]]);
});

test('properties of one session are not kept for the user', () => {
  const users = vi.spyOn(secondAnalytics, 'profileSet');
  setAnalyticsSuperProperties({ session_number: 1 }, false);
  expect(users).not.toHaveBeenCalled();
});
