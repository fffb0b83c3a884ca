import { useEffect, useState } from 'react';
import { systemClock } from '../../../common/clock';
import type { VideoStatus } from '../task';

/** True for a second after the user has seen a clip get finished. */
export function useIsJustDone(status: VideoStatus): boolean {
  const [before, setBefore] = useState(status);
  const [isJustDone, setJustDone] = useState(false);
  if (status !== before) {
    setBefore(status);
    setJustDone(status === 'succeeded');
  }
  useEffect(() => (isJustDone ? systemClock.after(1000, () => setJustDone(false)) : undefined), [isJustDone]);
  return isJustDone;
}
