import { appLogWarning } from '../common/logger';
import { mainAnalytics, type Params, secondAnalytics } from '../platform/analytics';
import { preferences } from '../platform/preferences';

/** Parameters as callers have them; absent ones are left out. */
export type EventParams = Record<string, string | number | boolean | null | undefined>;

function present(params: EventParams = {}): Params {
  return Object.fromEntries(
    Object.entries(params).filter(([, value]) => value !== undefined && value !== null),
  ) as Params;
}

/** Reports what a user did. Costs the caller next to nothing and never fails. */
export function logEvent(name: string, params?: EventParams): void {
  mainAnalytics.track(name, present(params));
  secondAnalytics.track(name, present(params));
}

const running = new Map<string, Promise<void>>();

/** Lets calls for one key run one after another, and keeps their failures out of the caller's way. */
function oneByOne(key: string, step: () => Promise<void>): Promise<void> {
  const run = (running.get(key) ?? Promise.resolve())
    .then(step)
    .catch((error) => appLogWarning(`The event ${key} was not sent`, error))
    .finally(() => {
      if (running.get(key) === run) running.delete(key);
    });
  running.set(key, run);
  return run;
}

/** Sends an event at most once in the life of the installation; the mark is stored before it leaves. */
export function logEventOnce(name: string, params?: EventParams, flag = name): Promise<void> {
  const key = `es_${flag}`;
  return oneByOne(key, async () => {
    await preferences.load();
    if (preferences.getBool(key)) return;
    await preferences.set(key, true);
    logEvent(name, params);
  });
}

export function isSameDay(a: Date, b: Date): boolean {
  return a.toDateString() === b.toDateString();
}

/** Sends an event at most once a day of the user's calendar. */
export function logEventOncePerDay(name: string, params?: EventParams): Promise<void> {
  const key = `es_time_${name}`;
  return oneByOne(key, async () => {
    await preferences.load();
    const now = new Date();
    if (isSameDay(now, new Date(preferences.getText(key) ?? Number.NaN))) return;
    await preferences.set(key, localTimeText(now));
    logEvent(name, params);
  });
}

/** "2026-01-31 09:05:00.000", in the user's own time. */
function localTimeText(time: Date): string {
  const local = new Date(time.getTime() - time.getTimezoneOffset() * 60_000);
  return local.toISOString().replace('T', ' ').replace('Z', '');
}

/** Properties that both services add to every later event. */
export function setAnalyticsSuperProperties(properties: EventParams, alsoUserProperties = true): void {
  const values = present(properties);
  if (alsoUserProperties) {
    mainAnalytics.userSet(values);
    secondAnalytics.profileSet(values);
  }
  mainAnalytics.setSuperProperties(values);
  secondAnalytics.registerSuperProperties(values);
}
