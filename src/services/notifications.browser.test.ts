import { beforeEach, expect, test, vi } from 'vitest';
import { clearSettings } from '../../tests/settings';
import { appPrefs } from '../data/settings';
import { appRouter, homeRoute } from '../navigation/routes';
import { messaging } from '../platform/messaging';
import { offerNotifications, requestNotificationPermission } from './notifications';

beforeEach(async () => {
  await clearSettings();
  await appPrefs.deviceId.set('vexa-0');
  appRouter.go(homeRoute);
});

test.each([
  ['authorized', 'authorized', false],
  ['notDetermined', 'authorized', false],
  ['notDetermined', 'denied', true],
  ['denied', 'denied', true],
] as const)(
  'notifications are %s, the system is told %s: they are explained once: %s',
  async (now, answer, explains) => {
    vi.spyOn(messaging, 'notificationSettings').mockResolvedValue(now);
    const asked = vi.spyOn(messaging, 'requestPermission').mockResolvedValue(answer);
    asked.mockClear();
    const offered = offerNotifications('clipStarted');
    if (explains) {
      await vi.waitFor(() => expect(appRouter.layers.peek()).toHaveLength(2), 10_000);
      appRouter.pop();
    }
    await offered;
    await offerNotifications('clipStarted');
    expect(appRouter.layers.peek()).toHaveLength(1);
    expect(asked).toHaveBeenCalledTimes(now === 'notDetermined' ? 1 : 0);
    expect(appPrefs.notificationAskedIn(2).get()).toBe(true);
  },
);

test('whoever has been asked at the welcome hears nothing more of it in that run', async () => {
  vi.spyOn(messaging, 'notificationSettings').mockResolvedValue('denied');
  vi.spyOn(messaging, 'requestPermission').mockResolvedValue('denied');
  await requestNotificationPermission();
  await offerNotifications('afterSave');
  expect(appPrefs.notificationAskedIn(1).get()).toBe(false);
});
