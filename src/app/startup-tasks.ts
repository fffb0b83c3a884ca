import { appPrefs } from '../data/settings';
import { preferences } from '../platform/preferences';
import { Startup } from './startup';

async function loadSettings(): Promise<void> {
  await preferences.load();
  if (!appPrefs.launchTime.get()) void appPrefs.launchTime.set(Date.now());
}

/** What has to be ready before the first page; the order matters for the serial ones. */
export const startup = new Startup([{ name: 'Settings', mode: 'serial', run: loadSettings }]);
