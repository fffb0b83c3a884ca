import { beforeAll, expect, test } from 'vitest';
import { preferences } from '../platform/preferences';
import { appPrefs, removeSettingsWithPrefix } from './settings';

beforeAll(async () => {
  await preferences.load();
  // What other tests have left.
  removeSettingsWithPrefix('');
});

test('counts the saves of a day and forgets the days before', () => {
  const days = [new Date(2026, 0, 31), new Date(2026, 1, 1), new Date(2026, 1, 1)];
  expect(days.map((day) => appPrefs.savedImagesOfDay.increase(day))).toEqual([1, 1, 2]);
  expect([...preferences.keys()]).toEqual(['composite_img_save_count_20260201']);
});

test('a value of another type counts as unset and can be set again', async () => {
  await preferences.set('device_id', 5);
  expect(appPrefs.deviceId.get()).toBeUndefined();
  await appPrefs.deviceId.set('vexa-1');
  expect(appPrefs.deviceId.get()).toBe('vexa-1');
});

test('removes settings by the beginning of their keys', () => {
  for (const key of ['a_1', 'a_2', 'b_1']) void preferences.set(key, true);
  removeSettingsWithPrefix('a_', 'a_2');
  expect([...preferences.keys()]).toEqual(expect.arrayContaining(['a_2', 'b_1']));
  expect([...preferences.keys()]).not.toContain('a_1');
});

test('every help page is still to be shown at first; each can be marked alone', async () => {
  expect(appPrefs.userHelp.get()).toBe(1152921504606846975n);
  await appPrefs.userHelp.set(appPrefs.userHelp.get() & ~2048n);
  expect(appPrefs.userHelp.get()).toBe(1152921504606844927n);
});
