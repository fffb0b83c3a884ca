import { record } from './journal';

export type Params = Record<string, string | number | boolean>;

/** Calls before `getInstance` are skipped. */
interface MainAnalytics {
  getInstance(options: { appId: string; serverUrl: string; timeZone: 'UTC'; mode: 0 }): void;
  track(name: string, params: Params): void;
  setSuperProperties(properties: Params): void;
  getSuperProperties(): Promise<Params>;
  userSet(properties: Params): void;
}

interface SecondAnalytics {
  track(name: string, params: Params): void;
  registerSuperProperties(properties: Params): void;
  profileSet(properties: Params): void;
}

let isStarted = false;
let superProperties: Params = {};
const recordStarted = (call: string, ...args: unknown[]) => isStarted && record('mainAnalytics', call, ...args);

export const mainAnalytics: MainAnalytics = {
  getInstance(options) {
    isStarted = true;
    recordStarted('getInstance', options);
  },
  track: (...args) => void recordStarted('track', ...args),
  setSuperProperties(properties) {
    if (isStarted) superProperties = { ...superProperties, ...properties };
    recordStarted('setSuperProperties', properties);
  },
  getSuperProperties: async () => superProperties,
  userSet: (...args) => void recordStarted('userSet', ...args),
};

export const secondAnalytics: SecondAnalytics = {
  track: (...args) => record('secondAnalytics', 'track', ...args),
  registerSuperProperties: (...args) => record('secondAnalytics', 'registerSuperProperties', ...args),
  profileSet: (...args) => record('secondAnalytics', 'profileSet', ...args),
};
