import type { Clock } from './clock';
import type { Off } from './scope';
import { type ReadonlySignal, signal } from './signals';

/** The clock's `monotonic` time, which goes on in steps while anything watches it. */
export function ticker(clock: Clock, every: number): ReadonlySignal<number> {
  let stop: Off = () => undefined;
  const tick = () => {
    time.value = clock.monotonic();
  };
  const time = signal(clock.monotonic(), {
    watched() {
      stop = clock.every(every, tick);
      // Whoever comes back shouldn't see the old time first.
      queueMicrotask(tick);
    },
    unwatched: () => stop(),
  });
  return time;
}
