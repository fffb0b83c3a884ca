import { useEffect } from 'react';
import { acceptTap } from '../../common/tap';
import { useTexts } from '../../l10n/texts';
import { frontPrivacyRoute } from '../../navigation/routes';
import { track } from '../../tracking/events';
import { GradientButton } from '../../ui/buttons';
import { openLegalLink } from '../../ui/legal-pages';
import { TagText } from '../../ui/TagText';
import { fetchInterestCovers } from './ahead';
import styles from './PrivacyNoticePage.module.css';
import { leave } from './way';

/** Tells what becomes of the user's photos. */
export function PrivacyNoticePage() {
  const texts = useTexts();
  useEffect(() => {
    track('AInewuser_privacy_start');
    fetchInterestCovers();
  }, []);

  function goOn(): void {
    if (!acceptTap()) return;
    track('AInewuser_privacy');
    leave(frontPrivacyRoute);
  }

  return (
    <main className={styles.page}>
      <div className={styles.notice}>
        <img src="/assets/images/img_front_privacy.webp" alt="" />
        <p>{texts.privacyPolicy}</p>
        <h1>{texts.weValuePrivacy}</h1>
        <TagText text={texts.faceDataConsent} onMarkupEvent={openLegalLink} />
      </div>
      <GradientButton label={texts.continueAction} onTap={goOn} />
    </main>
  );
}
