import type { Off } from '../common/scope';
import { record } from './journal';
import { keptId } from './kept-id';

interface Messaging {
  /** Names this installation to the sender of push messages. */
  getToken(): Promise<string | null>;
  onTokenRefresh(callback: (token: string) => void): Off;
}

export const messaging: Messaging = {
  async getToken() {
    record('messaging', 'getToken');
    return keptId('push_token');
  },
  onTokenRefresh() {
    record('messaging', 'onTokenRefresh');
    return () => undefined;
  },
};
