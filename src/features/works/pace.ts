import type { DrawStatus } from '../../data/draw-status';
import type { Pace, ShownProgress } from '../jobs';

/** How a clip's progress goes on before the rendering has begun. */
export const waitingPace: Pace = { every: 100, limit: 0.3, time: 'holds' };
const renderingLimit = 0.99;

/** Once it renders, the progress is full when the time left has run out. */
export function videoPace({ fraction, secondsLeft }: ShownProgress, status: DrawStatus, current: Pace): Pace {
  if (status === 'WAITING') return current;
  const thousandths = Math.round((renderingLimit - Math.max(waitingPace.limit, fraction)) * 1000);
  const isKnown = secondsLeft >= 0 && thousandths > 0;
  const every = isKnown ? Math.max(1, Math.trunc((secondsLeft * 1000) / thousandths)) : current.every;
  return { every, limit: renderingLimit, time: 'runs' };
}
