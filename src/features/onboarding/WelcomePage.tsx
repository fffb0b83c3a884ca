import { acceptTap } from '../../common/tap';
import { appPrefs } from '../../data/settings';
import { useTexts } from '../../l10n/texts';
import { goHome } from '../../navigation/routes';
import { GradientButton } from '../../ui/buttons';
import styles from './WelcomePage.module.css';

/** Greets a new user once; its button leads on to the app. */
export function WelcomePage() {
  const texts = useTexts();

  async function proceed(): Promise<void> {
    // The second tap of two would reach what stands here on the home page.
    if (!acceptTap()) return;
    // Whoever closes the app at once is not greeted again.
    await appPrefs.guideShown.set(true);
    goHome();
  }

  return (
    <main className={styles.page}>
      <img src="/assets/images/ic_flash_logo.webp" width={120} height={120} alt="" />
      <h1>Vexa AI</h1>
      <GradientButton label={texts.continueAction} onTap={proceed} />
    </main>
  );
}
