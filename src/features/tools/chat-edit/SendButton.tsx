import { useTexts } from '../../../l10n/texts';
import styles from './SendButton.module.css';

/** Sends what stands beside it. */
export function SendButton({ isActive, onTap }: { isActive: boolean; onTap(): void }) {
  const texts = useTexts();
  return (
    <button className={styles.send} aria-label={texts.generate} disabled={!isActive} onClick={onTap}>
      <span>
        <img src="/assets/images/ic_small_arrow.png" alt="" />
      </span>
    </button>
  );
}
