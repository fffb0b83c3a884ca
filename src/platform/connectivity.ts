/*
 * Tells whether the browser has a network, now and at each change, and builds a reconnect hook and
 * a wait on that. `other` rests on `navigator.onLine`, so it doesn't promise that a server can be
 * reached.
 */
import type { Off } from '../common/scope';

export type ConnectivityState = 'none' | 'other';

interface Connectivity {
  current(): Promise<ConnectivityState>;
  onChange(callback: (state: ConnectivityState) => void): Off;
}

const state = (): ConnectivityState => (navigator.onLine ? 'other' : 'none');

export const connectivity: Connectivity = {
  current: async () => state(),
  onChange(callback) {
    const end = new AbortController();
    // The controller itself serves as the options object, whose `signal` is read, so one abort
    // removes both listeners.
    for (const event of ['online', 'offline']) addEventListener(event, () => callback(state()), end);
    return () => end.abort();
  },
};

export const onReconnect = (callback: () => void): Off =>
  connectivity.onChange((state) => state !== 'none' && callback());

/** Waits while the device has no network, and says whether it had to. */
export async function untilOnline(signal: AbortSignal): Promise<boolean> {
  if ((await connectivity.current()) === 'other') return false;
  await new Promise<void>((resolve, reject) => {
    const off = connectivity.onChange((state) => {
      if (state === 'none') return;
      off();
      resolve();
    });
    // An abort after the wait has ended changes nothing, as the promise is already settled.
    signal.addEventListener('abort', () => {
      off();
      reject(signal.reason);
    });
  });
  return true;
}
