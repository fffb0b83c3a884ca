import { appLogWarning } from '../common/logger';
import { openAppDatabase } from '../data/app-database';
import { clearTempWorkDirs, initAppDirectories } from '../data/directories';
import { appPrefs } from '../data/settings';
import { loadAppState } from '../net/remote-config';
import { resourcePacks } from '../net/resource-packs';
import { keepAppOnDevice } from '../platform/offline';
import { preferences } from '../platform/preferences';
import { startAds } from '../services/ads';
import { startAttribution } from '../services/attribution';
import { ensureDeviceId } from '../services/device-id';
import { startPushMessaging } from '../services/push';
import { startSupportDesk } from '../services/support';
import { startMainAnalytics, startSecondAnalytics } from '../tracking/analytics-start';
import { startOnlineMinutesTimer } from '../tracking/milestones';
import { startServices } from './services';
import { Startup } from './startup';

async function loadSettings(): Promise<void> {
  await preferences.load();
  if (!appPrefs.launchTime.get()) void appPrefs.launchTime.set(Date.now());
}

async function startTracking(): Promise<void> {
  const startedAt = Date.now();
  await startMainAnalytics();
  startAttribution(startedAt).catch((error) => appLogWarning('The attribution did not start', error));
  startOnlineMinutesTimer();
}

async function startWorks(): Promise<void> {
  (await import('../features/notices')).startNotices();
  await (await import('../features/works')).startVideoWorks();
  await (await import('../features/video')).removeLostPictures();
}

async function startPortraits(): Promise<void> {
  await (await import('../features/portraits')).startPortraits();
}

async function startPopups(): Promise<void> {
  const { followMessages, openLaunch } = await import('../features/messages');
  followMessages();
  await (await import('../features/popups')).startPopups(openLaunch);
}

async function cleanUp(): Promise<void> {
  await clearTempWorkDirs();
  await (await import('../platform/photo-library')).photoLibrary.removeLeftovers();
  await (await import('../media/faces/stored-faces')).copyDiyLabFaces();
  await (await import('../features/search/record-sender')).searchRecordUploader.sendNow();
}

/** What has to be ready before the first page; the order matters for the serial ones. */
export const startup = new Startup([
  { name: 'Directories', mode: 'serial', run: initAppDirectories },
  { name: 'Settings', mode: 'serial', run: loadSettings },
  { name: 'DeviceId', mode: 'serial', run: ensureDeviceId },
  { name: 'AppState', mode: 'serial', run: loadAppState },
  { name: 'Database', mode: 'serial', run: openAppDatabase },
  { name: 'Services', mode: 'parallel', run: startServices },
  { name: 'SecondAnalytics', mode: 'parallel', run: startSecondAnalytics },
  { name: 'MainAnalytics', mode: 'parallel', run: startTracking },
  { name: 'VideoWorks', mode: 'unimportant', run: startWorks },
  { name: 'Portraits', mode: 'unimportant', run: startPortraits },
  { name: 'Popups', mode: 'unimportant', run: startPopups },
  { name: 'CleanUp', mode: 'unimportant', run: cleanUp },
  { name: 'Ads', mode: 'unimportant', run: startAds },
  { name: 'SupportDesk', mode: 'unimportant', run: startSupportDesk },
  { name: 'PushMessaging', mode: 'unimportant', run: startPushMessaging },
  { name: 'BuiltInTemplates', mode: 'unimportant', run: () => resourcePacks.installBundledTemplates() },
  { name: 'OfflineApp', mode: 'unimportant', run: keepAppOnDevice },
]);
