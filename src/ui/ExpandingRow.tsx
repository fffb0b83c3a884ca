import type { ReactNode } from 'react';
import styles from './ExpandingRow.module.css';

interface ExpandingRowProps {
  /** Always there. */
  children: ReactNode;
  /** Comes out beside it. */
  more: ReactNode;
  isOpen: boolean;
}

/** Something with a part that comes out at its side; one that begins open stands open at once. */
export function ExpandingRow({ children, more, isOpen }: ExpandingRowProps) {
  return (
    <div className={styles.row}>
      {children}
      <div className={styles.more} data-open={isOpen} inert={!isOpen}>
        <div>{more}</div>
      </div>
    </div>
  );
}
