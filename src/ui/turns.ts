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

const gathered = new Set<() => void>();

/** Runs at once, but several together while a list moves: however little changes, each time takes the most of a frame. */
export function together(act: () => void): void {
  if (isScrolling.peek()) {
    gathered.add(act);
    if (gathered.size === 1) setTimeout(runGathered, 120);
  } else act();
}

function runGathered(): void {
  for (const act of gathered) act();
  gathered.clear();
}

const leisurely = new Set<() => void>();
let isAsked = false;

/** Runs what nobody waits for yet: one thing at a time, when the page has nothing to do and no list moves. */
export function atLeisure(act: () => void): Off {
  leisurely.add(act);
  askForLeisure();
  return () => leisurely.delete(act);
}

function askForLeisure(): void {
  if (isAsked || !leisurely.size) return;
  isAsked = true;
  requestIdleCallback(() => {
    isAsked = false;
    const [act] = leisurely;
    if (act && !isScrolling.peek()) {
      leisurely.delete(act);
      act();
    }
    askForLeisure();
  });
}
