import { merged } from '../common/once';
import { appPrefs } from '../data/settings';
import { ads } from '../platform/ads';
import { attribution } from '../platform/attribution';
import { type Consent, cloud } from '../platform/cloud';
import { requestNotificationPermission } from './notifications';

const kinds = ['adStorage', 'analyticsStorage', 'adPersonalization', 'adUserData'] as const;

/** Tells the analytics what the user has chosen; before that there is nothing to tell, and nothing is granted. */
export async function applyConsent(): Promise<void> {
  if (!appPrefs.consentShown.get()) return;
  const granted = appPrefs.grantedConsents.get();
  const choices = kinds.map((kind) => [kind, granted.includes(kind)]);
  await cloud.setConsent(Object.fromEntries(choices) as Consent);
}

/** Asks for the user's consents until they have been given or refused once. */
async function askForConsent(): Promise<void> {
  if (appPrefs.consentShown.get() || !(await ads.hasSupportedCmp())) return;
  const answer = await ads.showCmpForExistingUser();
  if ('failure' in answer) return;
  const { consent } = answer;
  void appPrefs.grantedConsents.set(kinds.filter((kind) => consent[kind]));
  // Stored before anyone is told, so that the next start can't say anything else.
  await appPrefs.consentShown.set(true);
  await applyConsent();
  attribution.trackPartnerSharing({
    granular: [
      // Where the user is, which is no choice.
      ['google_dma', 'eea', '1'],
      ['google_dma', 'ad_personalization', consent.adPersonalization ? '1' : '0'],
      ['google_dma', 'ad_user_data', consent.adUserData ? '1' : '0'],
    ],
  });
}

/** What a new user is asked: first for consents, then for notifications. Each is asked once, however often this runs. */
export const runConsentThenNotifications = merged(async () => {
  await askForConsent();
  await requestNotificationPermission();
});
