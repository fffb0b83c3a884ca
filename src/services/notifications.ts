import { systemClock } from '../common/clock';
import { appPrefs } from '../data/settings';
import { messaging } from '../platform/messaging';
import { track } from '../tracking/events';
import { openAppSettings } from '../ui/tips';
import { reportDeviceInfo } from './device-report';

/** When the app itself speaks of notifications. The number stands in the settings. */
const scenes = {
  afterSave: { number: 1, trigger: 'post_save_share', reason: 'notificationPromptStyles' },
  clipStarted: { number: 2, trigger: 'video_render_start', reason: 'notificationPromptVideo' },
  fourthStart: { number: 3, trigger: 'app_open_4th', reason: 'notificationPromptNewStyles' },
} as const;
type Scene = keyof typeof scenes;

/** A new user has enough to answer: what else is said of notifications waits for the next start. */
let isNewHere = false;

/** The user has been told of notifications, in any scene. */
export const wereNotificationsOffered = (): boolean =>
  isNewHere || Object.values(scenes).some(({ number }) => appPrefs.notificationAskedIn(number).get());

/** The system's own question. Whoever allows it is reported with the address that messages go to. */
async function askSystem(): Promise<boolean> {
  const status = await messaging.requestPermission({
    alert: true,
    badge: true,
    sound: true,
    announcement: false,
    carPlay: false,
    criticalAlert: false,
    provisional: false,
    providesAppNotificationSettings: false,
  });
  if (status === 'authorized') void reportDeviceInfo();
  return status === 'authorized';
}

/** Asks a new user once. */
export async function requestNotificationPermission(): Promise<void> {
  if (appPrefs.notificationAsked.get()) {
    if ((await messaging.notificationSettings()) === 'authorized') void reportDeviceInfo();
    return;
  }
  isNewHere = true;
  void appPrefs.notificationAsked.set(true);
  track('AInewuser_reminder_popup');
  if (await askSystem()) track('Ainewuser_reminder_success');
}

/** Browsers ask in a corner of the window. Whoever never looks there still wants to hear of other things. */
const patience = 30_000;

/** Explains once for each scene what notifications are good for, unless they are on, and leads to where they are allowed. */
export async function offerNotifications(scene: Scene): Promise<void> {
  const asked = appPrefs.notificationAskedIn(scenes[scene].number);
  if (asked.get() || isNewHere) return;
  const status = await messaging.notificationSettings();
  const isOn =
    status === 'notDetermined'
      ? await Promise.race([askSystem(), systemClock.sleep(patience)])
      : status === 'authorized';
  if (isOn === false) await explain(scene);
  await asked.set(true);
}

async function explain(scene: Scene): Promise<void> {
  const { showNotificationDialog } = await import('./NotificationDialog');
  const { trigger, reason } = scenes[scene];
  track('notify_perm_dialog_show', { trigger_scene: trigger });
  const wantsThem = await showNotificationDialog(reason);
  track(wantsThem ? 'notify_perm_dialog_enable' : 'notify_perm_dialog_dismiss', { trigger_scene: trigger });
  if (wantsThem) await openAppSettings();
}
