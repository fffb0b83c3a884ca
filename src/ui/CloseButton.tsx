import { useTexts } from '../l10n/texts';
import { haptics } from '../platform/haptics';
import styles from './CloseButton.module.css';

/** The cross in the upper left corner of a dialog's card. */
export function CloseButton({ onTap }: { onTap: () => void }) {
  const texts = useTexts();
  return (
    <button
      className={styles.close}
      aria-label={texts.cancel}
      onClick={() => {
        haptics.light();
        onTap();
      }}
    >
      <img src="/assets/images/ic_close_round.png" width={25} height={25} alt="" />
    </button>
  );
}
