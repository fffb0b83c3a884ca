import { appLogError } from '../../common/logger';
import { acceptTap } from '../../common/tap';
import { appPrefs } from '../../data/settings';
import { fixedTexts } from '../../l10n/fixed-texts';
import { texts, useTexts } from '../../l10n/texts';
import { buildSetting } from '../../platform/build-settings';
import { haptics } from '../../platform/haptics';
import { share } from '../../platform/share';
import { openFeedbackFaq } from '../../services/support';
import { track } from '../../tracking/events';
import { openLegalPage } from '../../ui/legal-pages';
import { showIconToast, showToast } from '../../ui/toasts';
import { makeWish } from '../wishes';
import styles from './SettingsPanel.module.css';

const showCopied = () => showIconToast(fixedTexts.copied, { icon: '/assets/images/ic_copied.png', iconSize: 15 });

async function copyUserId(): Promise<void> {
  const id = appPrefs.deviceId.get();
  if (!id) return;
  await share.copyText(id);
  showCopied();
}

async function shareApp(): Promise<void> {
  if (!acceptTap()) return;
  track('AIDAUuser_ShareAPP');
  const address = buildSetting('STORE_URL') || location.origin;
  try {
    if ((await share.sheet({ text: `${fixedTexts.inviteToApp} ${address}` })) === 'copied') showCopied();
  } catch (error) {
    appLogError('The app could not be shared', error);
    showToast(texts.value.shareFailed);
  }
}

interface Row {
  icon: string;
  label: 'userId' | 'shareApp' | 'feedback' | 'makeWish' | 'termsOfService' | 'privacyPolicy';
  open: () => unknown;
}

const rows: readonly Row[] = [
  { icon: 'user', label: 'userId', open: copyUserId },
  { icon: 'share', label: 'shareApp', open: shareApp },
  { icon: 'feedback', label: 'feedback', open: () => acceptTap() && openFeedbackFaq() },
  { icon: 'wish', label: 'makeWish', open: () => acceptTap() && makeWish('sidePanel') },
  { icon: 'terms', label: 'termsOfService', open: () => openLegalPage('terms') },
  { icon: 'privacy', label: 'privacyPolicy', open: () => openLegalPage('privacy') },
];

/** Who the user is to the app, and the ways to the people behind it. */
export function SettingsPanel() {
  const texts = useTexts();
  return (
    <nav className={styles.panel}>
      {rows.map(({ icon, label, open }) => (
        <button
          key={icon}
          onClick={() => {
            haptics.light();
            void open();
          }}
        >
          <img src={`/assets/images/ic_profile_${icon}.png`} width={21} height={21} alt="" />
          {texts[label]}
          {label === 'userId' && <img src="/assets/images/ic_profile_copy.png" width={13} alt="" />}
        </button>
      ))}
    </nav>
  );
}
