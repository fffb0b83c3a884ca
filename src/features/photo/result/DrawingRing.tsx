import { useState } from 'react';
import { systemClock } from '../../../common/clock';
import { useValue } from '../../../common/signals';
import { type L, useTexts } from '../../../l10n/texts';
import { ProgressRing } from '../../../ui/ProgressRing';
import type { DrawState, ShownProgress } from '../../jobs';
import styles from './EntryCover.module.css';
import type { ResultEntry } from './entry';

/** How far a draw is, and what it is about just now. */
export function DrawingRing({ entry }: { entry: ResultEntry }) {
  const texts = useTexts();
  const draw = useValue(entry.draw);
  const state = useValue(draw.state);
  const progress = useValue(draw.job.progress);
  const [since] = useState(() => systemClock.monotonic());
  const line = lineOf(texts, state, progress, systemClock.monotonic() - since);
  return (
    <div className={styles.drawing}>
      <div className={styles.ring}>
        <ProgressRing progress={progress.fraction} size={135} strokeWidth={9} />
        <strong>{Math.trunc(progress.fraction * 100)}%</strong>
      </div>
      <p key={line} role="status">
        {line}
      </p>
    </div>
  );
}

/** Each tip stands for five seconds. */
function lineOf(texts: L, { status }: DrawState, { inLine }: ShownProgress, time: number): string {
  const tips = [texts.preppingAiToolkit, texts.aiDrawing, texts.addingTextures, texts.enhancingDetails];
  if (status === 'WAITING') return inLine > 0 ? texts.queuingPosition(inLine) : texts.preppingAiToolkit;
  return tips[Math.floor(time / 5000) % tips.length] as string;
}
