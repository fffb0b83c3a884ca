import { useTexts } from '../l10n/texts';
import styles from './MessagePage.module.css';

/** Says that another tab runs the app now, and takes it back at a tap. */
export function OtherTabPage({ onContinue }: { onContinue: () => void }) {
  const texts = useTexts();
  return (
    <main className={styles.page}>
      <img src="/assets/images/ic_flash_logo.webp" width={120} height={120} alt="" />
      <p>{texts.openInAnotherTab}</p>
      <button onClick={onContinue}>{texts.continueHere}</button>
    </main>
  );
}
