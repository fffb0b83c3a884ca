import type { Clock } from './clock';
import type { Off } from './scope';
import { type ReadonlySignal, signal } from './signals';

/** The clock's `monotonic` time, which goes on in steps while anything watches it. */
export function ticker(clock: Clock, every: number): ReadonlySignal<number> {
  let stop: Off = () => undefined;
  const time = signal(clock.monotonic(), {
    watched() {
      stop = clock.every(every, () => {
        time.value = clock.monotonic();
      });
    },
    unwatched: () => stop(),
  });
  return time;
}
