import { type CSSProperties, type ReactNode, useEffect, useRef, useState } from 'react';
import { hostWindow } from '../platform/window';
import styles from './AboveKeyboard.module.css';
import { useKeyboardInset } from './keyboard';

interface AboveKeyboardProps {
  className?: string | undefined;
  /** Lies over all else while the user writes. */
  barrierColor?: string;
  children: ReactNode;
}

/**
 * Keeps a part of a page in sight while the user writes in it: where the keyboard would cover it, it moves up. A tap
 * beside it ends the writing and, on a phone, does nothing else.
 */
export function AboveKeyboard({ className, barrierColor, children }: AboveKeyboardProps) {
  const inset = useKeyboardInset();
  const isKeyboardUp = inset > 0;
  const box = useRef<HTMLDivElement>(null);
  const [home, setHome] = useState<DOMRect | undefined>();

  // Sent away by the back key, the keyboard leaves the focus behind.
  useEffect(() => {
    if (!isKeyboardUp) return;
    return () => (box.current?.querySelector(':focus') as HTMLElement | null)?.blur();
  }, [isKeyboardUp]);

  const floating: CSSProperties | undefined = home && {
    position: 'fixed',
    left: home.left,
    width: home.width,
    bottom: Math.max(inset + 5, hostWindow.metrics().size.height - home.bottom),
  };
  return (
    <div style={{ minHeight: home?.height }}>
      {home && <div className={styles.outside} style={{ background: barrierColor }} />}
      <div
        ref={box}
        className={`${styles.part} ${className ?? ''}`}
        style={floating}
        onFocus={({ currentTarget }) => setHome((known) => known ?? hostWindow.placeOf(currentTarget))}
        onBlur={() => setHome(undefined)}
      >
        {children}
      </div>
    </div>
  );
}
