import type { DrawStatus } from '../../data/draw-status';
import type { Pace, ShownProgress } from './progress';

/** How the ring that stands for a draw fills: slowly by itself, and quickly once pictures are there. */
export interface RingPace {
  /** Where it begins, from 0 to 1. */
  start: number;
  waiting: Pace;
  paceFor(status: DrawStatus, current: Pace): Pace;
  finish(shown: ShownProgress): Pace;
}

const waiting: Pace = { every: 100, limit: 0.29, time: 'stands' };
const drawing: Pace = { every: 50, limit: 0.98, time: 'stands' };

/** Photos and tools. */
export const toolRing: RingPace = {
  start: 0.05,
  waiting,
  paceFor: (status, current) => (status === 'RENDERING' || status === 'DETAIL_FIXING' ? drawing : current),
  finish: ({ fraction }) => ({ every: fraction < 0.8 ? 2.5 : 6, limit: 1, time: 'stands' }),
};

/** The backend's guess in seconds: near the end it is always short, and nobody believes more than ten minutes. */
export function shownTimeLeft({ process, secondsLeft }: { process: number; secondsLeft: number }): number {
  return process >= 0.8 && secondsLeft > 0 ? 8 : Math.min(secondsLeft, 600);
}
