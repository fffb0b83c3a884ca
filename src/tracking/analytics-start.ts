import { daysBetween } from '../common/days';
import { effect } from '../common/signals';
import { appPrefs } from '../data/settings';
import { mainAnalytics, secondAnalytics } from '../platform/analytics';
import { buildSetting } from '../platform/build-settings';
import { device } from '../platform/device';
import { type Locale, locales } from '../platform/locale';
import { packageInfo } from '../platform/package-info';
import { setAnalyticsSuperProperties } from './events';
import { sessionTracker } from './session';

const megabyte = 2 ** 20;

export async function startSecondAnalytics(): Promise<void> {
  secondAnalytics.init({
    serverUrl: buildSetting('SECOND_ANALYTICS_URL'),
    enableLog: false,
    javaScriptBridge: true,
    encrypt: true,
    heatMap: true,
    flushInterval: 30_000,
    flushBulkSize: 150,
    autoTrackTypes: ['APP_START', 'APP_VIEW_SCREEN', 'APP_CLICK', 'APP_END'],
    networkTypes: ['TYPE_2G', 'TYPE_3G', 'TYPE_4G', 'TYPE_WIFI', 'TYPE_5G'],
    android: { maxCacheSize: 48 * megabyte, jellybean: true, subProcessFlush: true },
    ios: { maxCacheSize: 10_000 },
    visualized: { autoTrack: true, properties: true },
  });
  secondAnalytics.login(appPrefs.deviceId.get() ?? '');
  const $gaid = await device.advertisingId({ askTracking: true });
  if (!$gaid) return;
  secondAnalytics.profileSet({ $gaid });
  secondAnalytics.registerSuperProperties({ $gaid });
}

/** Hours from UTC, as a whole number. */
export function timeZoneHours(minutesBehindUtc: number): number {
  const hours = -minutesBehindUtc / 60;
  return Math.sign(hours) * Math.round(Math.abs(hours));
}

/** Chinese is told apart by its script, which follows from the country. */
export function analyticsLanguage(systemLanguage: string, locale: Locale | undefined): string {
  if (!systemLanguage.startsWith('zh')) return systemLanguage;
  return locale?.country === 'CN' ? 'zh-Hans' : 'zh-Hant';
}

export async function startMainAnalytics(): Promise<void> {
  mainAnalytics.getInstance({
    appId: buildSetting('ANALYTICS_APP_ID'),
    serverUrl: buildSetting('ANALYTICS_URL'),
    timeZone: 'UTC',
    mode: 0,
  });
  mainAnalytics.logout();
  mainAnalytics.login(appPrefs.deviceId.get() ?? '');
  mainAnalytics.enableAutoTrack(['APP_START', 'APP_END', 'APP_INSTALL', 'APP_CRASH']);
  mainAnalytics.userSetOnce({ register_version: packageInfo.version });
  const { '#system_language': language } = await mainAnalytics.getPresetProperties();
  const now = new Date();
  setAnalyticsSuperProperties({
    gaid: await device.advertisingId({ askTracking: true }),
    language: analyticsLanguage(String(language), locales.preferred()[0]),
    timezone: timeZoneHours(now.getTimezoneOffset()),
    days_since_install: daysBetween(new Date(appPrefs.launchTime.get() || now), now),
  });
  effect(() => {
    const session = sessionTracker.current.value;
    if (session) setAnalyticsSuperProperties({ session_id: session.id, session_number: session.number }, false);
  });
}
