import type { CSSProperties, ReactNode } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { CloseIcon } from '../../../ui/icons';
import type { EditorSession } from '../engine/session';
import { askToGiveUp } from '../page/leave';
import styles from './PanelFrame.module.css';

interface PanelFrameProps {
  session: EditorSession;
  title: string;
  /** Of the panel in pixels, without the system's bar below it. */
  height: number;
  /** Where the close button leads when nothing runs; back to the workbench unless it is given. */
  onClose?: () => unknown;
  /** In the place of the button that applies the picture. */
  end?: ReactNode;
  children?: ReactNode;
}

/** What all tools have below the photo: their options above their name. */
export function PanelFrame({ session, title, height, onClose, end, children }: PanelFrameProps) {
  function close(): void {
    haptics.light();
    if (session.jobs.isBusy.peek()) void askToGiveUp(session);
    else if (onClose) onClose();
    else session.closeTool();
  }
  return (
    <section className={styles.panel} style={{ '--height': `${height}px` } as CSSProperties}>
      <div className={styles.options}>{children}</div>
      <PanelFooter title={title} onClose={close} end={end ?? <ApplyButton session={session} />} />
    </section>
  );
}

interface PanelFooterProps {
  title: string;
  onClose(): void;
  /** The button that takes over what was made. */
  end: ReactNode;
}

/** A panel's name, and the way out at either side of it. */
export function PanelFooter({ title, onClose, end }: PanelFooterProps) {
  const texts = useTexts();
  return (
    <footer className={styles.footer}>
      <button aria-label={texts.cancel} onClick={() => acceptTap() && onClose()}>
        <CloseIcon size={20} />
      </button>
      <h1>{title}</h1>
      {end}
    </footer>
  );
}

function ApplyButton({ session }: { session: EditorSession }) {
  const texts = useTexts();
  const isReady = useValue(session.isReady);
  return (
    <button
      aria-label={texts.done}
      disabled={!isReady}
      onClick={() => {
        if (!acceptTap()) return;
        haptics.light();
        session.apply();
      }}
    >
      <img src="/assets/images/ic_image_done.png" width={20} alt="" />
    </button>
  );
}
