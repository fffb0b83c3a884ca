import { buildSetting } from '../platform/build-settings';
import { cloud } from '../platform/cloud';
import { messaging } from '../platform/messaging';
import { applyConsent } from './consent';
import { reportDeviceInfo } from './device-report';

/** Lets push messages find this installation, also when its token changes. */
export async function startPushMessaging(): Promise<void> {
  await cloud.initializeCore();
  await cloud.initializeApp('[DEFAULT]', {
    apiKey: buildSetting('CLOUD_KEY'),
    appId: buildSetting('CLOUD_APP_ID'),
    messagingSenderId: buildSetting('CLOUD_SENDER_ID'),
    projectId: buildSetting('CLOUD_PROJECT'),
    storageBucket: buildSetting('CLOUD_BUCKET'),
  });
  await applyConsent();
  messaging.onTokenRefresh(() => void reportDeviceInfo());
}
