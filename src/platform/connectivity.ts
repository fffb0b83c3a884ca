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
    for (const event of ['online', 'offline']) addEventListener(event, () => callback(state()), end);
    return () => end.abort();
  },
};
