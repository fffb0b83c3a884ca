import { day } from '../common/days';
import { appPrefs } from '../data/settings';
import { buildSetting } from '../platform/build-settings';
import { supportDesk } from '../platform/support-desk';

/** Makes the user known to the people who answer questions. */
export async function startSupportDesk(): Promise<void> {
  const id = appPrefs.deviceId.get() ?? '';
  const mailDomain = buildSetting('SUPPORT_MAIL_DOMAIN') || 'vexa.example';
  await supportDesk.configure_sdk({
    helpShiftApiKey: buildSetting('SUPPORT_KEY'),
    helpShiftAppId: buildSetting('SUPPORT_APP_ID'),
    helpShiftDomain: buildSetting('SUPPORT_DOMAIN'),
  });
  await supportDesk.logout();
  await supportDesk.login({ userId: id, userName: id, userEmail: `${id}@${mailDomain}` });
}

/** Answers common questions, and tells those who answer the others how long the user has had the app. */
export async function openFeedbackFaq(): Promise<void> {
  const launchTime = appPrefs.launchTime.get();
  const days = Math.trunc(Math.abs(Date.now() - launchTime) / day);
  const cifs = {
    install_date: { type: 'date', value: launchTime },
    online_days: { type: 'number', value: days },
  };
  await supportDesk.all_faq({ configMap: { cifs } });
}
