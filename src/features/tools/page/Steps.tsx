import { useValue } from '../../../common/signals';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import type { ToolViewProps } from '../table';
import styles from './Steps.module.css';

/** The way back through what was made, and forth again. */
export function Steps({ session }: ToolViewProps) {
  const texts = useTexts();
  const { place, last } = useValue(session.way);
  if (!last) return null;
  const go = (by: -1 | 1) => () => {
    haptics.light();
    session.go(by);
  };
  return (
    <div className={styles.steps}>
      <button aria-label={texts.undo} disabled={place === 0} onClick={go(-1)}>
        <img src="/assets/images/ic_undo_left.png" alt="" />
      </button>
      <button aria-label={fixedTexts.redo} disabled={place === last} onClick={go(1)}>
        <img src="/assets/images/ic_undo_left.png" alt="" />
      </button>
    </div>
  );
}
