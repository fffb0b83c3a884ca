import type { RingPace } from '../../jobs';

/** While the backend has others to serve, and once it draws. */
const waiting = { every: 13, limit: 0.6, time: 'stands' } as const;
const drawing = { every: 3, limit: 0.95, time: 'stands' } as const;

/** How the ring of a large copy fills. */
export const copyRing: RingPace = {
  start: 0.02,
  waiting,
  paceFor: (status, current) => ({ WAITING: waiting, RENDERING: drawing })[status as string] ?? current,
  finish: () => ({ every: 4, limit: 1, time: 'stands' }),
};
