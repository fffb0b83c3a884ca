import { useState } from 'react';
import { systemClock } from '../../common/clock';
import { useValue } from '../../common/signals';
import { type L, useTexts } from '../../l10n/texts';
import { ProgressRing } from '../../ui/ProgressRing';
import type { DrawJob, DrawState, ShownProgress } from '../jobs';
import styles from './DrawingRing.module.css';

const usualTips = (texts: L) => [
  texts.preppingAiToolkit,
  texts.aiDrawing,
  texts.addingTextures,
  texts.enhancingDetails,
];

interface DrawingRingProps {
  job: DrawJob;
  /** What is said in turn while it draws; none for a ring that speaks for itself. */
  tips?: (texts: L) => readonly string[];
  /** The address of a clip that plays in the place of the ring. */
  clip?: string | undefined;
}

/** How far a draw is, and what it is about just now. */
export function DrawingRing({ job, tips = usualTips, clip }: DrawingRingProps) {
  const texts = useTexts();
  const state = useValue(job.state);
  const progress = useValue(job.progress);
  const [since] = useState(() => systemClock.monotonic());
  const line = lineOf(texts, tips(texts), state, progress, systemClock.monotonic() - since);
  return (
    <div className={styles.drawing}>
      {clip ? (
        <video className={styles.clip} src={clip} autoPlay loop muted playsInline />
      ) : (
        <div className={styles.ring}>
          <ProgressRing progress={progress.fraction} size={135} strokeWidth={9} />
          <strong>{Math.trunc(progress.fraction * 100)}%</strong>
        </div>
      )}
      <p key={line} role="status">
        {line}
      </p>
    </div>
  );
}

/** Each tip stands for five seconds. */
function lineOf(
  texts: L,
  tips: readonly string[],
  { status }: DrawState,
  { inLine }: ShownProgress,
  time: number,
): string {
  if (!tips.length) return '';
  if (status === 'WAITING') return inLine > 0 ? texts.queuingPosition(inLine) : texts.preppingAiToolkit;
  return tips[Math.floor(time / 5000) % tips.length] as string;
}
