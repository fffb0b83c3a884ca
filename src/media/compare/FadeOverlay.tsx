import { type ReactNode, useState } from 'react';
import styles from './FadeOverlay.module.css';

interface FadeOverlayProps {
  visible: boolean;
  className?: string | undefined;
  children: ReactNode;
}

/** Lies over something that is still loading, and fades. When it has faded, nothing of it is drawn any more. */
export function FadeOverlay({ visible, className = '', children }: FadeOverlayProps) {
  const [hasFaded, setFaded] = useState(!visible);
  if (visible && hasFaded) setFaded(false);
  return (
    <div
      className={`${styles.overlay} ${className}`}
      data-visible={visible}
      onTransitionEnd={({ target, currentTarget }) => target === currentTarget && setFaded(!visible)}
    >
      {!hasFaded && children}
    </div>
  );
}
