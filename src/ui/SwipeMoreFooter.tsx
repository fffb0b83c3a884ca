import { fixedTexts } from '../l10n/fixed-texts';
import styles from './SwipeMoreFooter.module.css';

interface SwipeMoreFooterProps {
  /** How far the finger has pulled past the last page, and from where on letting go loads more. */
  pull: number;
  trigger: number;
}

/** Comes in from the right while the user pulls past the end of a row. */
export function SwipeMoreFooter({ pull, trigger }: SwipeMoreFooterProps) {
  return (
    <div className={styles.footer} style={{ translate: -pull }}>
      <span>{pull >= trigger ? fixedTexts.releaseView : fixedTexts.continueToSwipe}</span>
    </div>
  );
}
