import { fixedTexts } from '../l10n/fixed-texts';
import styles from './SwipeMoreFooter.module.css';

const words = {
  pulled: fixedTexts.continueToSwipe,
  /** Let go now, more comes. */
  far: fixedTexts.releaseView,
  /** There is no more. */
  end: fixedTexts.moreIsComing,
};
export type Pull = keyof typeof words;

/** Stands behind the last page of a row, and comes into sight when the user pulls that away. */
export const SwipeMoreFooter = ({ pull }: { pull: Pull }) => (
  <div className={styles.footer}>
    <span>{words[pull]}</span>
  </div>
);
