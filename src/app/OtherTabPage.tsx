import { useEffect } from 'react';
import { useTexts } from '../l10n/texts';
import { messaging, startWithMessage } from '../platform/messaging';
import styles from './MessagePage.module.css';

/** Says that another tab runs the app now, and takes it back at a tap. */
export function OtherTabPage({ onContinue }: { onContinue: () => void }) {
  const texts = useTexts();
  // A tap on a notification may bring this tab to the front instead of the one that has the app.
  useEffect(
    () =>
      messaging.onOpened((message) => {
        startWithMessage(message);
        onContinue();
      }),
    [onContinue],
  );
  return (
    <main className={styles.page}>
      <img src="/assets/images/ic_flash_logo.webp" width={120} height={120} alt="" />
      <p>{texts.openInAnotherTab}</p>
      <button onClick={onContinue}>{texts.continueHere}</button>
    </main>
  );
}
