import { appPrefs } from '../data/settings';
import { languageTag, texts } from '../l10n/texts';
import { packageInfo } from '../platform/package-info';

const { appName, packageName, version, buildNumber } = packageInfo;
const fullVersion = `${version}+${buildNumber}`;

/** The user's identity at the backend; start-up makes it before anything is sent. */
export function currentDeviceId(): string {
  const id = appPrefs.deviceId.get();
  if (!id) throw new Error('The device id is not made yet.');
  return id;
}

/** What every request to the backend says about the app. */
export const commonHeaders = (): Record<string, string> => ({
  UID: currentDeviceId(),
  'Accept-Language': languageTag(texts.value),
  // A browser sends its own `User-Agent`, whatever a page asks for.
  'X-App-User-Agent': `${appName.replaceAll(/\s/g, '')}/${fullVersion} (android)`,
  'App-Version': fullVersion,
  'Package-Name': packageName,
  Store: 'googleplay',
  Env: 'PRO',
});
