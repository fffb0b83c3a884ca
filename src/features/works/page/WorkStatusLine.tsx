/*
 * Turns the status of a clip into a sign, a line of text and sometimes a hint. WorkStatusLine
 * reads the signals of a clip and hands plain values to StatusLine, which other tiles can use with
 * words of their own. The status is also the key, so a change of status mounts a fresh line
 * instead of altering the old one.
 */
import { type ReactNode, useMemo } from 'react';
import { computed, useValue } from '../../../common/signals';
import { type L, useTexts } from '../../../l10n/texts';
import { LottieView } from '../../../ui/LottieView';
import type { VideoStatus, VideoTaskState } from '../task';
import styles from './WorkStatusLine.module.css';

/**
 * Functions, since the texts are known at render time. The Record type makes a status without an
 * entry a compile error.
 */
const words: Record<VideoStatus, (texts: L) => string> = {
  waiting: (texts) => texts.queuing,
  rendering: (texts) => texts.rendering,
  succeeded: (texts) => texts.done,
  failed: (texts) => texts.failed,
  errored: () => '',
};

/** Says in the middle of a tile what becomes of the clip. */
export function WorkStatusLine({ work }: { work: VideoTaskState }) {
  const texts = useTexts();
  const status = useValue(work.status);
  const hasPicture = useValue(work.item).originPath !== '';
  // Takes the place in line out of the progress, so that a change of the other progress values
  // doesn't render this line again. The memo keeps one computed signal for each work.
  const inLine = useValue(useMemo(() => computed(() => work.progress.value.inLine), [work]));
  if (status === 'errored') return null;
  // Waiting at place 3 names the position; waiting at 0 falls back to the plain word for queuing.
  const isInLine = status === 'waiting' && inLine > 0;
  return (
    <StatusLine key={status} status={status} hint={status === 'failed' && hasPicture && texts.imageNotCompliant}>
      {isInLine ? texts.queuingPosition(inLine) : words[status](texts)}
    </StatusLine>
  );
}

interface StatusLineProps {
  status: VideoStatus;
  children: ReactNode;
  /** Stands below, smaller. */
  hint?: ReactNode;
}

export const StatusLine = ({ status, children, hint }: StatusLineProps) => (
  <div className={styles.status}>
    <div className={styles.line}>
      <StatusSign status={status} />
      {children}
    </div>
    {hint && <small>{hint}</small>}
  </div>
);

function StatusSign({ status }: { status: VideoStatus }) {
  if (status === 'failed') return <img src="/assets/images/ic_failed_warn.png" width={14} height={14} alt="" />;
  if (status === 'succeeded') {
    return <LottieView src="/assets/lottie/render_done/done.json" loop={false} className={styles.done} />;
  }
  // Waiting and rendering share the ring; 'errored' never gets here from WorkStatusLine, which
  // returns before.
  return <i className={styles.ring} />;
}
