import { useTexts } from '../../l10n/texts';
import styles from './CompareButton.module.css';

interface CompareButtonProps {
  onHold(): void;
  onLetGo(): void;
}

/** As long as it is held, the picture is as it was before. */
export function CompareButton({ onHold, onLetGo }: CompareButtonProps) {
  const texts = useTexts();
  return (
    <button
      className={styles.compare}
      aria-label={texts.compare}
      onPointerDown={onHold}
      onPointerUp={onLetGo}
      onPointerLeave={onLetGo}
      onPointerCancel={onLetGo}
      onKeyDown={({ key, repeat }) => !repeat && [' ', 'Enter'].includes(key) && onHold()}
      onKeyUp={onLetGo}
      onBlur={onLetGo}
    >
      <img src="/assets/images/ic_compare.png" alt="" />
    </button>
  );
}
