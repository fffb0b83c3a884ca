import type { Clock } from '../../common/clock';
import { RecordError } from '../../common/record';
import type { Off } from '../../common/scope';
import { HttpFailure } from '../../platform/http';

export interface Patience {
  clock: Clock;
  onReconnect(callback: () => void): Off;
}

/** Somebody was there and has said no, or nobody waits any more. Anything else is a network or a backend that is away. */
function isFinal(failure: unknown): boolean {
  if (!(failure instanceof HttpFailure) || failure.kind === 'cancel') return true;
  // Pages of other networks aren't even JSON.
  if (failure.kind === 'unreadable') return failure.cause instanceof RecordError;
  const status = failure.answer?.status ?? 0;
  return status >= 400 && status < 500 && status !== 429;
}

const longestWait = 60_000;

/** Asks until there is an answer: ever more slowly, and at once when the connection is back. */
export async function untilAnswered<T>(ask: () => Promise<T>, patience: Patience): Promise<T> {
  for (let wait = 1500; ; wait = Math.min(2 * wait, longestWait)) {
    try {
      return await ask();
    } catch (failure) {
      if (isFinal(failure)) throw failure;
    }
    await pause(wait, patience);
  }
}

const pause = (ms: number, { clock, onReconnect }: Patience): Promise<void> =>
  new Promise((resolve) => {
    const end = () => {
      stopTimer();
      stopHearing();
      resolve();
    };
    const stopTimer = clock.after(ms, end);
    const stopHearing = onReconnect(end);
  });
