import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { batch, effect, useValue } from '../../../../common/signals';
import type { ResultPageState, ResultSheet } from '../../result/page-state';
import styles from './PullSheet.module.css';
import { pageUnder } from './page-under';
import { PulledSheet } from './pulled-sheet';

interface PullSheetProps {
  page: ResultPageState;
  name: ResultSheet;
  /** What a screen reader calls it. */
  label: string;
  className?: string | undefined;
  /** The share that stays in sight when it is closed. */
  rest?: number;
  /** Called when it has come to rest closed. */
  onClosed?: () => void;
  children: ReactNode;
}

/** A sheet at the page's lower edge, open while `page.sheet` names it. It follows the finger, and the page gives way. */
export function PullSheet({ page, name, label, className = '', rest = 0, onClosed, children }: PullSheetProps) {
  const sheet = useRef<HTMLElement>(null);
  const pulled = useRef<PulledSheet>(undefined);
  const isClosing = useValue(page.sheet) !== name && rest === 0;
  const arrive = useEffectEvent((place: number) => place === rest && onClosed?.());

  useEffect(() => {
    const { current: element } = sheet;
    if (!element) return;
    let place = rest;
    let sizes = { height: 0, page: { width: 0, height: 0 } };
    const tell = () =>
      batch(() => {
        const { covered, lift } = pageUnder({ place, ...sizes });
        page.covered.value = covered;
        page.lift.value = lift;
      });
    const motion = new PulledSheet(element, {
      rest,
      onMove(now) {
        place = now;
        tell();
      },
      onAim(goal) {
        page.sheet.value = goal === 1 ? name : undefined;
      },
      onArrive: (place) => void arrive(place),
    });
    pulled.current = motion;
    const observer = new ResizeObserver(() => {
      const { clientWidth: width = 0, clientHeight: height = 0 } = element.parentElement ?? {};
      sizes = { height: element.offsetHeight, page: { width, height } };
      tell();
    });
    observer.observe(element);
    const stop = effect(() => motion.aim(page.sheet.value === name ? 1 : rest));
    return () => {
      stop();
      observer.disconnect();
      motion.dispose();
    };
  }, [page, name, rest]);

  return (
    <section
      ref={sheet}
      className={`${styles.sheet} ${className}`}
      // A new page is seen before its effects run.
      style={{ translate: `0 ${100 * (1 - rest)}%` }}
      aria-label={label}
      data-closing={isClosing || undefined}
      onPointerDown={({ nativeEvent }) => pulled.current?.press(nativeEvent)}
    >
      {rest === 0 && <div className={styles.handle} />}
      {children}
    </section>
  );
}
