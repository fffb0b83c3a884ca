import { openAppDatabase } from '../data/app-database';
import { clearTempWorkDirs, initAppDirectories } from '../data/directories';
import { appPrefs } from '../data/settings';
import { loadAppState } from '../net/remote-config';
import { resourcePacks } from '../net/resource-packs';
import { preferences } from '../platform/preferences';
import { startServices } from './services';
import { Startup } from './startup';

async function loadSettings(): Promise<void> {
  await preferences.load();
  if (!appPrefs.launchTime.get()) void appPrefs.launchTime.set(Date.now());
}

/** The id is all that a user shows the backend, so it must not be possible to guess it. */
function ensureDeviceId(): void {
  if (appPrefs.deviceId.get()) return;
  const letters = 'abcdef1234567890';
  const picks = crypto.getRandomValues(new Uint8Array(16));
  void appPrefs.deviceId.set(`vexa-${Array.from(picks, (pick) => letters[pick % letters.length]).join('')}`);
}

/** What has to be ready before the first page; the order matters for the serial ones. */
export const startup = new Startup([
  { name: 'Directories', mode: 'serial', run: initAppDirectories },
  { name: 'Settings', mode: 'serial', run: loadSettings },
  { name: 'DeviceId', mode: 'serial', run: ensureDeviceId },
  { name: 'AppState', mode: 'serial', run: loadAppState },
  { name: 'Database', mode: 'serial', run: openAppDatabase },
  { name: 'Services', mode: 'serial', run: startServices },
  { name: 'BuiltInTemplates', mode: 'unimportant', run: () => resourcePacks.installBundledTemplates() },
  { name: 'CleanUp', mode: 'unimportant', run: clearTempWorkDirs },
]);
