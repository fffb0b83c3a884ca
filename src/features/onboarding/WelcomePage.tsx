import { useEffect } from 'react';
import { appLogWarning } from '../../common/logger';
import { acceptTap } from '../../common/tap';
import { appPrefs } from '../../data/settings';
import { useTexts } from '../../l10n/texts';
import { VideoCoverPreview } from '../../media/players/VideoCoverPreview';
import { welcomeRoute } from '../../navigation/routes';
import { runConsentThenNotifications } from '../../services/consent';
import { track } from '../../tracking/events';
import { openLegalLink } from '../../ui/legal-pages';
import { TagText } from '../../ui/TagText';
import { fetchPictures } from './ahead';
import styles from './WelcomePage.module.css';
import { leave } from './way';

/** Greets a new user with what the app makes of a photo. */
export function WelcomePage() {
  const texts = useTexts();
  useEffect(() => {
    runConsentThenNotifications().catch((error) => appLogWarning('A question was not asked', error));
    track('AInewuser_getstarted_page');
    fetchPictures('assets/images/bg_review.webp', 'assets/images/img_front_privacy.webp');
  }, []);

  async function goOn(): Promise<void> {
    // The second tap of two would reach the next page's button.
    if (!acceptTap()) return;
    // Whoever closes the app at once is not greeted again.
    await appPrefs.guideShown.set(true);
    leave(welcomeRoute);
  }

  return (
    <main className={styles.page}>
      <VideoCoverPreview
        className={styles.clip}
        source="assets/videos/welcome.mp4"
        position="top"
        placeholder={<img className={styles.still} src="/assets/images/img_welcome.webp" alt="" />}
      />
      <div className={styles.shade} />
      <div className={styles.words}>
        <h1>{texts.welcomeTitleTwoLines}</h1>
        <button className={styles.continue} onClick={goOn}>
          {texts.continueAction}
        </button>
        <TagText className={styles.legal} text={texts.termsAcceptNotice} onMarkupEvent={openLegalLink} />
      </div>
    </main>
  );
}
