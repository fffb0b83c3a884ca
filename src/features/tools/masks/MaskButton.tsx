import type { ReactNode } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import type { StrokeBoard } from '../../../editor/boards/stroke-board';
import { haptics } from '../../../platform/haptics';
import styles from './MaskButton.module.css';

interface MaskButtonProps {
  board: StrokeBoard;
  label: ReactNode;
  isGone: boolean;
  onTap(): void;
}

/** Goes on with what is painted on the photo, once there is something. */
export function MaskButton({ board, label, isGone, onTap }: MaskButtonProps) {
  const { kept } = useValue(board.strokes);
  return (
    <button
      className={styles.button}
      data-gone={isGone || undefined}
      disabled={!kept.length}
      onClick={() => {
        if (!acceptTap()) return;
        haptics.light();
        onTap();
      }}
    >
      {label}
    </button>
  );
}
