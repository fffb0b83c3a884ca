import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { haptics } from '../../../platform/haptics';
import type { ToolViewProps } from '../table';
import styles from './TouchUpButton.module.css';
import { touchUpOf } from './touch-up';

/** Leads from a result to its touch-up. */
export function TouchUpButton({ session }: ToolViewProps) {
  const isReady = useValue(session.isReady);
  if (!isReady) return null;
  return (
    <button
      className={styles.button}
      aria-label={fixedTexts.eraser}
      onClick={() => {
        if (!acceptTap()) return;
        haptics.light();
        touchUpOf(session).begin();
      }}
    >
      <img src="/assets/images/ic_eraser2.png" alt="" />
    </button>
  );
}
