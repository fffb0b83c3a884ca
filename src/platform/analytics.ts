/*
 * Notes in the journal what the app tells two analytics services, and answers the main one's
 * questions locally. The main one starts with `getInstance`, which sets `isStarted` for the calls
 * that check it and resolves `started` for the one that waits. The second one has no such gate and
 * notes its calls at once.
 */
import { record } from './journal';
import { keptId } from './kept-id';
import { locales } from './locale';

export type Params = Record<string, string | number | boolean>;

/** Calls before `getInstance` are skipped. */
interface MainAnalytics {
  getInstance(options: { appId: string; serverUrl: string; timeZone: 'UTC'; mode: 0 }): void;
  logout(): void;
  login(deviceId: string): void;
  enableAutoTrack(events: ('APP_START' | 'APP_END' | 'APP_INSTALL' | 'APP_CRASH')[]): void;
  track(name: string, params: Params): void;
  setSuperProperties(properties: Params): void;
  userSet(properties: Params): void;
  /** The first value that was ever sent stays. */
  userSetOnce(properties: { register_version: string }): void;
  getPresetProperties(): Promise<Params>;
  /** Answers once the service has started. */
  getSuperProperties(): Promise<Params>;
  getDistinctId(): Promise<string>;
  getDeviceId(): Promise<string>;
}

interface SecondAnalytics {
  init(options: Record<string, unknown>): void;
  login(deviceId: string): void;
  track(name: string, params: Params): void;
  registerSuperProperties(properties: Params): void;
  profileSet(properties: Params): void;
}

let isStarted = false;
let start = (): void => undefined;
/**
 * The promise runs its function immediately, so `start` is already the real resolver before
 * anything can call `getInstance`.
 */
const started = new Promise<void>((resolve) => {
  start = resolve;
});
let superProperties: Params = {};
/**
 * Calls before the start are dropped, not queued: an early `login` leaves no trace and has to be
 * made again.
 */
function note(call: string, ...args: unknown[]): void {
  if (isStarted) record('mainAnalytics', call, ...args);
}

export const mainAnalytics: MainAnalytics = {
  getInstance(options) {
    // Set before `note`, which would otherwise drop the very call that starts the service.
    isStarted = true;
    start();
    note('getInstance', options);
  },
  logout: () => note('logout'),
  login: (deviceId) => note('login', deviceId),
  enableAutoTrack: (events) => note('enableAutoTrack', events),
  track: (name, params) => note('track', name, params),
  setSuperProperties(properties) {
    // Merges by key, and later values win: `{ a: 1 }` followed by `{ a: 2, b: 3 }` gives `{ a: 2,
    // b: 3 }`. The new object leaves one that was handed out earlier unchanged.
    if (isStarted) superProperties = { ...superProperties, ...properties };
    note('setSuperProperties', properties);
  },
  userSet: (properties) => note('userSet', properties),
  userSetOnce: (properties) => note('userSetOnce', properties),
  async getPresetProperties() {
    note('getPresetProperties');
    return { '#system_language': locales.preferred()[0]?.language ?? 'en' };
  },
  async getSuperProperties() {
    // Stays pending until `getInstance` is called, so code that awaits this before starting the
    // service would wait forever.
    await started;
    note('getSuperProperties');
    return superProperties;
  },
  // Unlike `getSuperProperties`, this doesn't wait for the start; before it, only the note is left
  // out.
  async getDistinctId() {
    note('getDistinctId');
    return keptId('distinct_id');
  },
  async getDeviceId() {
    note('getDeviceId');
    return keptId('analytics_device_id');
  },
};

export const secondAnalytics: SecondAnalytics = {
  init: (options) => record('secondAnalytics', 'init', options),
  login: (deviceId) => record('secondAnalytics', 'login', deviceId),
  track: (name, params) => record('secondAnalytics', 'track', name, params),
  registerSuperProperties: (properties) => record('secondAnalytics', 'registerSuperProperties', properties),
  profileSet: (properties) => record('secondAnalytics', 'profileSet', properties),
};
