import type { Off } from '../common/scope';
import { record } from './journal';
import { keptId } from './kept-id';

interface PushMessage {
  data: Record<string, string>;
}

interface Messaging {
  /** Names this installation to the sender of push messages. */
  getToken(): Promise<string | null>;
  onTokenRefresh(callback: (token: string) => void): Off;
  /** Hears of each message whose tap brings the user into the app. */
  onOpened(callback: (message: PushMessage) => void): Off;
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
  onOpened() {
    record('messaging', 'onOpened');
    return () => undefined;
  },
};
