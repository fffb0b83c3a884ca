import { digests } from './digests';
import { record } from './journal';
import { preferences } from './preferences';

const tokenKey = 'stand_in_push_token';

interface Messaging {
  /** Names this installation to the sender of push messages. */
  getToken(): Promise<string | null>;
}

export const messaging: Messaging = {
  async getToken() {
    record('messaging', 'getToken');
    await preferences.load();
    const known = preferences.getText(tokenKey);
    if (known) return known;
    const token = digests.uuid();
    await preferences.set(tokenKey, token);
    return token;
  },
};
