import type { Off } from '../common/scope';
import { isScrolling } from './scrolling';

const waiting = new Set<() => void>();
let isUnderWay = false;

/** Runs what can wait a moment: one thing a frame while a list moves, so that it moves evenly; all at once when it rests. */
export function inTurn(act: () => void): Off {
  waiting.add(act);
  if (!isUnderWay) requestAnimationFrame(runNext);
  isUnderWay = true;
  return () => waiting.delete(act);
}

function runNext(): void {
  const due = [...waiting].slice(0, isScrolling.peek() ? 1 : undefined);
  for (const act of due) {
    waiting.delete(act);
    act();
  }
  isUnderWay = waiting.size > 0;
  if (isUnderWay) requestAnimationFrame(runNext);
}
