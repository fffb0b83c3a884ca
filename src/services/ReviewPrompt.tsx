/*
 * Asks for a rating in a dialog and gives back the number of the star that was tapped. One tap is
 * the whole answer: it closes the dialog at once, with no button to confirm.
 */
import { useTexts } from '../l10n/texts';
import { AppButton } from '../ui/buttons';
import { type Close, showAppDialog } from '../ui/dialogs';
import { AdaptiveDialogBox } from '../ui/frames';
import styles from './windows.module.css';

/**
 * Declining calls close without a value, so it comes out as undefined and not as a rating of 0;
 * tapping the fourth star gives 4.
 */
function ReviewPrompt({ close }: { close: Close<number> }) {
  const texts = useTexts();
  return (
    <AdaptiveDialogBox>
      <div className={styles.review}>
        <img src="/assets/images/ic_flash_logo.webp" width={64} height={64} alt="" />
        <h2>{texts.howDoYouLikeApp}</h2>
        <div className={styles.stars}>
          {[1, 2, 3, 4, 5].map((stars) => (
            <button key={stars} aria-label={`${stars} / 5`} onClick={() => close(stars)}>
              ★
            </button>
          ))}
        </div>
        <AppButton className={styles.quiet} label={texts.notNow} onTap={() => close()} />
      </div>
    </AdaptiveDialogBox>
  );
}

/** Gives the stars, from 1 to 5. */
export const showReviewPrompt = (): Promise<number | undefined> =>
  showAppDialog<number>((close) => <ReviewPrompt close={close} />);
