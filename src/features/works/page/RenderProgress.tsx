import { useLayoutEffect, useRef } from 'react';
import type { ReadonlySignal } from '../../../common/signals';
import type { ShownProgress } from '../../jobs';
import { minutesAndSeconds } from '../times';
import styles from './RenderProgress.module.css';

/**
 * How far a clip is and how long it will take. Its ten values a second go past React into the bar and its two texts, since
 * many clips may be on their way at once.
 */
export function RenderProgress({ progress }: { progress: ReadonlySignal<ShownProgress> }) {
  const bar = useRef<HTMLDivElement>(null);
  const [time, percent] = [useRef<HTMLSpanElement>(null), useRef<HTMLSpanElement>(null)];

  useLayoutEffect(
    () =>
      progress.subscribe(({ fraction, secondsLeft }) => {
        const done = `${Math.floor(fraction * 100)}`;
        bar.current?.style.setProperty('--done', `${fraction}`);
        bar.current?.setAttribute('aria-valuenow', done);
        write(time.current, secondsLeft > 0 ? minutesAndSeconds(secondsLeft) : '');
        write(percent.current, secondsLeft > 0 ? `${done}%` : '');
      }),
    [progress, time, percent],
  );

  return (
    <div ref={bar} className={styles.progress} role="progressbar" aria-valuemin={0} aria-valuemax={100}>
      <span ref={time} />
      <span ref={percent} />
      <i />
    </div>
  );
}

function write(place: HTMLElement | null, text: string): void {
  if (place && place.textContent !== text) place.textContent = text;
}
