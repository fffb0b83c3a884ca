import { appPrefs } from '../data/settings';
import { device } from '../platform/device';
import { digests } from '../platform/digests';
import { reportDeviceInfo } from './device-report';

/** The id is all that a user shows the backend, so it must not be possible to guess it. */
function randomId(): string {
  const letters = 'abcdef1234567890';
  const picks = crypto.getRandomValues(new Uint8Array(16));
  return Array.from(picks, (pick) => letters[pick % letters.length]).join('');
}

/** The same id for the same phone, also when the app is installed again. */
async function idOfPhone(): Promise<string | undefined> {
  const known = await device.deviceId({ androidFirstUseDrmId: false }).catch(() => null);
  if (known?.length === 16) return known;
  if (!known || !/^([\da-f]{2})+$/i.test(known)) return undefined;
  const bytes = Uint8Array.from(known.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16));
  return (await digests.digest('md5', bytes)).slice(4, 24);
}

/** Makes the user's identity at the first start. */
export async function ensureDeviceId(): Promise<void> {
  if (appPrefs.deviceId.get()) return;
  void appPrefs.deviceId.set(`vexa-${(await idOfPhone()) ?? randomId()}`);
  void reportDeviceInfo();
}
