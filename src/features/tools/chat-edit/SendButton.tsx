import { texts } from '../../../l10n/texts';
import styles from './SendButton.module.css';

/** Sends what stands beside it. */
export const SendButton = ({ isActive, onTap }: { isActive: boolean; onTap(): void }) => (
  <button className={styles.send} aria-label={texts.peek().generate} disabled={!isActive} onClick={onTap}>
    <span>
      <img src="/assets/images/ic_small_arrow.png" alt="" />
    </span>
  </button>
);
