import { type ReactNode, useEffect, useRef } from 'react';
import { useValue } from '../../../common/signals';
import { haptics } from '../../../platform/haptics';
import { AppImage } from '../../../ui/AppImage';
import type { EditorSession } from '../engine/session';
import styles from './OptionStrip.module.css';

interface OptionStripProps {
  session: EditorSession;
  /** Names the chosen option; each new one comes to the middle. */
  chosen: string | number | undefined;
  children: ReactNode;
}

/** Options side by side. While one runs, the others are dim. */
export function OptionStrip({ session, chosen, children }: OptionStripProps) {
  const isBusy = useValue(session.jobs.isBusy);
  const strip = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every choice comes to the middle
  useEffect(() => {
    const option = strip.current?.querySelector('[aria-pressed="true"]');
    option?.scrollIntoView({ inline: 'center', block: 'nearest', behavior: 'smooth' });
  }, [chosen]);
  return (
    <div ref={strip} className={styles.strip} data-busy={isBusy || undefined} data-scrolls>
      {children}
    </div>
  );
}

interface OptionCardProps {
  name: string;
  picture: string;
  isChosen: boolean;
  onTap(): void;
  /** Width of the picture divided by its height. */
  ratio?: number;
  /** It is as high as the strip unless it is small. */
  isSmall?: boolean;
  /** Lies on the card. */
  children?: ReactNode;
}

/** One of them: a picture and its name. */
export function OptionCard({ name, picture, isChosen, onTap, ratio = 1, isSmall, children }: OptionCardProps) {
  return (
    <div className={styles.cell} data-small={isSmall || undefined}>
      <button
        aria-pressed={isChosen}
        onClick={() => {
          haptics.light();
          onTap();
        }}
      >
        <AppImage className={styles.cover} source={picture} style={{ aspectRatio: ratio }} />
        <span>{name}</span>
      </button>
      {children}
    </div>
  );
}
