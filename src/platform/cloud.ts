import { record } from './journal';
import { keptId } from './kept-id';

interface Cloud {
  initializeCore(): Promise<void>;
  initializeApp(
    name: '[DEFAULT]',
    options: Record<'apiKey' | 'appId' | 'messagingSenderId' | 'projectId' | 'storageBucket', string>,
  ): Promise<void>;
  setConsent(
    consent: Record<'adStorage' | 'analyticsStorage' | 'adPersonalization' | 'adUserData', boolean>,
  ): Promise<void>;
  logEvent(name: string): void;
  appInstanceId(): Promise<string | null>;
}

export const cloud: Cloud = {
  initializeCore: async () => record('cloud', 'initializeCore'),
  initializeApp: async (...args) => record('cloud', 'initializeApp', ...args),
  setConsent: async (consent) => record('cloud', 'setConsent', consent),
  logEvent: (name) => record('cloud', 'logEvent', name),
  async appInstanceId() {
    record('cloud', 'appInstanceId');
    return keptId('app_instance_id');
  },
};
