/*
 * Notes each call to a cloud service in the journal; only `appInstanceId` also gives something
 * back, an id from `keptId`. No call here checks that an earlier one was made.
 */
import type { Params } from './analytics';
import { record } from './journal';
import { keptId } from './kept-id';

/** What the user lets others do with what the app knows of them. */
export type Consent = Record<'adStorage' | 'analyticsStorage' | 'adPersonalization' | 'adUserData', boolean>;

interface Cloud {
  initializeCore(): Promise<void>;
  initializeApp(
    name: '[DEFAULT]',
    options: Record<'apiKey' | 'appId' | 'messagingSenderId' | 'projectId' | 'storageBucket', string>,
  ): Promise<void>;
  setConsent(consent: Consent): Promise<void>;
  logEvent(name: string, params?: Params): void;
  appInstanceId(): Promise<string | null>;
}

export const cloud: Cloud = {
  initializeCore: async () => record('cloud', 'initializeCore'),
  initializeApp: async (...args) => record('cloud', 'initializeApp', ...args),
  setConsent: async (consent) => record('cloud', 'setConsent', consent),
  // Rest arguments keep an event without parameters at one argument, where a named `params` would
  // pass on an extra `undefined`.
  logEvent: (...args) => record('cloud', 'logEvent', ...args),
  async appInstanceId() {
    record('cloud', 'appInstanceId');
    return keptId('app_instance_id');
  },
};
