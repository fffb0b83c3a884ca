import { useEffect } from 'react';
import { appLogWarning } from '../../common/logger';
import { acceptTap } from '../../common/tap';
import { fixedTexts } from '../../l10n/fixed-texts';
import { useTexts } from '../../l10n/texts';
import { guideReviewRoute } from '../../navigation/routes';
import { askForReview } from '../../services/review';
import { track } from '../../tracking/events';
import { GradientButton } from '../../ui/buttons';
import styles from './GuideReviewPage.module.css';
import { leave } from './way';

/** Thanks a new user and asks for a rating. */
export function GuideReviewPage() {
  const texts = useTexts();
  useEffect(() => {
    track('AInewuser_rateguide_show');
    askForReview().catch((error) => appLogWarning('Nobody was asked for a rating', error));
  }, []);

  function goOn(): void {
    if (!acceptTap()) return;
    track('AInewuser_rateguide_click');
    leave(guideReviewRoute);
  }

  return (
    <main className={styles.page}>
      <img className={styles.pictures} src="/assets/images/bg_review.webp" alt="" />
      <div className={styles.shade} />
      <h1 className={styles.thanks}>{fixedTexts.allSet}</h1>
      <GradientButton className={styles.continue} label={texts.continueAction} onTap={goOn} />
    </main>
  );
}
