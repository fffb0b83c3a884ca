import type { ReactNode } from 'react';
import { hostWindow } from '../platform/window';
import styles from './frames.module.css';
import { useContentSize } from './layout';

interface SheetFrameProps {
  /** Shows the bar that says "pull me down". */
  handle?: boolean;
  className?: string | undefined;
  children: ReactNode;
}

/** What a sheet lies on: the full width of a phone, a card in the middle of anything larger. */
export function SheetFrame({ handle, className = '', children }: SheetFrameProps) {
  const { isPhone, size } = useContentSize();
  const lift = Math.max(0, (hostWindow.metrics().size.height - size.height) / 2);
  return (
    <div
      className={`${styles.sheet} ${className}`}
      data-wide={!isPhone || undefined}
      style={isPhone ? undefined : { width: size.width, marginBottom: lift }}
    >
      {handle && <div className={styles.handle} />}
      {children}
    </div>
  );
}

/** Keeps a dialog as wide as a phone on larger windows; shares of the width inside it count from there. */
export function AdaptiveDialogBox({ children }: { children: ReactNode }) {
  const { size } = useContentSize();
  return (
    <div className={styles.box} style={{ width: size.width }}>
      {children}
    </div>
  );
}
