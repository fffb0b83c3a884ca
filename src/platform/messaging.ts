import type { Off } from '../common/scope';
import { record } from './journal';
import { keptId } from './kept-id';
import { packageInfo } from './package-info';

export interface PushMessage {
  /** What a notification says. */
  title?: string | undefined;
  body?: string | undefined;
  /** What the app does with it. */
  data: Readonly<Record<string, string>>;
}
type Hear = (message: PushMessage) => void;

interface Messaging {
  /** Names this installation to the sender of push messages. */
  getToken(): Promise<string | null>;
  onTokenRefresh(callback: (token: string) => void): Off;
  /** The message whose tap has started the app. It is given once. */
  initialMessage(): Promise<PushMessage | null>;
  /** Hears of each message whose tap brings the user back to the open app. */
  onOpened(callback: Hear): Off;
  /** Hears of each message that comes while the user looks at the app. */
  onForeground(callback: Hear): Off;
  /** Asks the user where the system wants that. Only "authorized" is a yes. */
  requestPermission(options: Record<string, boolean>): Promise<NotificationStatus>;
  notificationSettings(): Promise<NotificationStatus>;
}

type NotificationStatus = 'authorized' | 'denied' | 'notDetermined';
const statusOf = (permission: NotificationPermission): NotificationStatus =>
  permission === 'granted' ? 'authorized' : permission === 'default' ? 'notDetermined' : 'denied';

const inForeground = new Set<Hear>();

/** Where the offline worker puts a message into the address with which it opens the app. */
const messageMark = '#message?';

/** Lets the app start as if the tap on this message had opened it. */
export const startWithMessage = ({ data }: PushMessage): void =>
  history.replaceState(history.state, '', `/${messageMark}${new URLSearchParams(data)}`);

export const messaging: Messaging = {
  async getToken() {
    record('messaging', 'getToken');
    return keptId('push_token');
  },
  onTokenRefresh() {
    record('messaging', 'onTokenRefresh');
    return () => undefined;
  },
  async initialMessage() {
    if (!location.hash.startsWith(messageMark)) return null;
    const data = new URLSearchParams(location.hash.slice(messageMark.length));
    history.replaceState(history.state, '', location.pathname);
    return { data: Object.fromEntries(data) };
  },
  onOpened(callback) {
    const worker = navigator.serviceWorker;
    const hear = ({ data }: MessageEvent) => callback({ data });
    worker.addEventListener('message', hear);
    return () => worker.removeEventListener('message', hear);
  },
  onForeground(callback) {
    inForeground.add(callback);
    return () => inForeground.delete(callback);
  },
  async requestPermission(options) {
    record('messaging', 'requestPermission', options);
    // Some browsers have no notifications at all.
    return 'Notification' in globalThis ? statusOf(await Notification.requestPermission()) : 'denied';
  },
  notificationSettings: async () => ('Notification' in globalThis ? statusOf(Notification.permission) : 'denied'),
};

/** A message has arrived. Out of sight, the user gets a notification; only the built app has the worker that shows it. */
export async function receiveMessage(message: PushMessage): Promise<void> {
  if (document.visibilityState === 'visible') {
    for (const hear of inForeground) hear(message);
    return;
  }
  if ((await messaging.notificationSettings()) !== 'authorized') return;
  const { title = packageInfo.appName, body, data } = message;
  const worker = await navigator.serviceWorker.getRegistration();
  await worker?.showNotification(title, { body, data, icon: '/assets/images/app_icon_192.png' });
}
