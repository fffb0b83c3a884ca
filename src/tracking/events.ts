import { daysBetween } from '../common/days';
import { appLogWarning } from '../common/logger';
import { mainAnalytics, type Params, secondAnalytics } from '../platform/analytics';
import { preferences } from '../platform/preferences';
import type { Events } from './catalog';

type Values = Record<string, string | number | boolean | null | undefined>;

/** Absent values are left out. */
export function present(values: object = {}): Params {
  const known = Object.entries(values).filter(([, value]) => value !== undefined && value !== null);
  return Object.fromEntries(known);
}

function send(name: string, params: object | undefined): void {
  mainAnalytics.track(name, present(params));
  secondAnalytics.track(name, present(params));
}

/** Asks the settings, and marks there what will be sent. That is stored first, so a crash can't send it twice. */
async function isDue(what: string, ask: () => boolean | Promise<boolean>): Promise<boolean> {
  try {
    await preferences.load();
    return await ask();
  } catch (error) {
    appLogWarning(`The event ${what} was not sent`, error);
    return false;
  }
}

/** Gives true once in the life of the installation. */
export function isFirstTime(what: string): Promise<boolean> {
  const key = `es_${what}`;
  return isDue(what, () => !preferences.getBool(key) && preferences.set(key, true));
}

/** Gives true once a day of the user's calendar. */
function isFirstToday(what: string): Promise<boolean> {
  const key = `es_time_${what}`;
  const now = new Date();
  return isDue(what, () => {
    const last = new Date(preferences.getText(key) ?? Number.NaN);
    return daysBetween(last, now) !== 0 && preferences.set(key, localTimeText(now));
  });
}

/** "2026-01-31 09:05:00.000", in the user's own time. */
function localTimeText(time: Date): string {
  const local = new Date(time.getTime() - time.getTimezoneOffset() * 60_000);
  return local.toISOString().replace('T', ' ').replace('Z', '');
}

const rules = [
  { names: /^(AInewuser|NU)_/, isDue: isFirstTime },
  { names: /^AIDAUuser_/, isDue: isFirstToday },
];

/** Reports what a user did, as often as the event's name allows. Costs the caller next to nothing and never fails. */
export function track<Name extends keyof Events>(
  name: Name,
  ...[params]: Events[Name] extends undefined ? [] : [params: Events[Name]]
): void {
  const rule = rules.find(({ names }) => names.test(name));
  if (rule) void rule.isDue(name).then((isDue) => isDue && send(name, params));
  else send(name, params);
}

/** Properties that both services add to every later event. */
export function setAnalyticsSuperProperties(properties: Values, alsoUserProperties = true): void {
  const values = present(properties);
  if (alsoUserProperties) {
    mainAnalytics.userSet(values);
    secondAnalytics.profileSet(values);
  }
  mainAnalytics.setSuperProperties(values);
  secondAnalytics.registerSuperProperties(values);
}
