import { cubicBezier } from '../../common/easing';
import { clamp } from '../../common/numbers';

export interface Wipe {
  /** How much larger the pictures grow, 1 for not at all. */
  zoom: number;
  /** How often the divider crosses the view before it closes. */
  sweeps: number;
  /** The time of one sweep, in milliseconds. */
  period: number;
}

const sweep = cubicBezier(0.4, 0.56, 0.01, 0.9);
const grow = cubicBezier(0.4, 0, 0.2, 1);

// Time is told in sweeps: 2.3 is a third of the way through the third one.
const isBackwards = (time: number) => Math.floor(time) % 2 === 1;

/** The share of the width, from the left, that the second picture has. */
export function dividerAt(time: number, { sweeps }: Wipe): number {
  if (time <= 0) return 1;
  const way = sweep(time % 1);
  if (time >= sweeps) return time >= sweeps + 1 ? 1 : clamp(0.95 + 0.06 * way, 0.95, 1);
  return isBackwards(time) ? 0.05 + 0.9 * way : 0.95 - 0.9 * way;
}

/** How large the two pictures are drawn. One grows at the start of a sweep while the other shrinks. */
export function zoomsAt(time: number, { zoom, sweeps }: Wipe): { first: number; second: number } {
  if (time <= 0 || time >= sweeps) return { first: zoom, second: 1 };
  const change = grow(2.5 * (time % 1)) * (zoom - 1);
  const [growing, shrinking] = [1 + change, zoom - change];
  return isBackwards(time) ? { first: growing, second: shrinking } : { first: shrinking, second: growing };
}

/** From where a view goes on that has partly left the screen: two sweeps before the end, at the same point of its way. */
export function cutShort(time: number, { sweeps }: Wipe): number {
  return time < sweeps - 2 ? (time % 1) + sweeps - 2 + (Math.floor(time) % 2) : time;
}
