import type { MouseEvent, ReactNode } from 'react';
import { useTexts } from '../l10n/texts';
import { useClose, useMayLeave, usePageSignal } from '../navigation/NavigatorView';
import { haptics } from '../platform/haptics';
import styles from './BackAppBar.module.css';

interface BackAppBarProps {
  title?: ReactNode;
  /** Stands in the place of the back button. */
  leading?: ReactNode;
  /** Drawn inside the back button, which is an arrow otherwise. */
  backIcon?: ReactNode;
  actions?: ReactNode;
  className?: string | undefined;
  /** Asked before the page closes, by the button or by the system's back; only true lets it go. */
  onBack?: (bySystem: boolean) => boolean | Promise<boolean>;
}

/** Brings the list below the bar back to its beginning; of several tabs only the chosen one's. */
function scrollToTop({ currentTarget: bar }: MouseEvent): void {
  const below = bar.parentElement?.querySelectorAll('*') ?? [];
  const list = [...below].find((view) => view.scrollTop > 0 && !view.closest('[inert]'));
  list?.scrollTo({ top: 0, behavior: 'smooth' });
}

/** The top of a page, with the way back; a double tap on it scrolls the page up. */
export function BackAppBar({ title, leading, backIcon, actions, className = '', onBack }: BackAppBarProps) {
  const texts = useTexts();
  const close = useClose();
  const signal = usePageSignal();
  useMayLeave(() => onBack?.(true) ?? true);

  async function back(): Promise<void> {
    haptics.light();
    if ((!onBack || (await onBack(false))) && !signal.aborted) close();
  }

  return (
    <header className={`${styles.bar} ${className}`} onDoubleClick={scrollToTop}>
      <div className={styles.leading}>
        {leading ?? (
          <button className={styles.back} aria-label={texts.back} onClick={() => void back()}>
            {backIcon ?? <img src="/assets/images/ic_back.png" width={24} height={24} alt="" />}
          </button>
        )}
      </div>
      <h1 className={styles.title}>{title}</h1>
      <div className={styles.actions}>{actions}</div>
    </header>
  );
}
