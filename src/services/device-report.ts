import { type Clock, systemClock } from '../common/clock';
import { appLogWarning } from '../common/logger';
import { appPrefs } from '../data/settings';
import { postDeviceInfo } from '../net/api/users';
import { currentDeviceId } from '../net/common-headers';
import { mainAnalytics } from '../platform/analytics';
import { attribution } from '../platform/attribution';
import { cloud } from '../platform/cloud';
import { device } from '../platform/device';
import { messaging } from '../platform/messaging';

/** Tells the backend who this installation is elsewhere. A service that fails or is slow only leaves a gap. */
export async function reportDeviceInfo(clock: Clock = systemClock): Promise<void> {
  const uid = currentDeviceId();
  const within = <T>(ms: number, answer: Promise<T>) =>
    Promise.race([answer, clock.sleep(ms).then(() => undefined)]).catch(() => undefined);
  const knownAdid = async () => (await attribution.getAdid()) ?? appPrefs.attributionId.get();

  const advertisingId = await device.advertisingId({ askTracking: false }).catch(() => null);
  // Answers when the services have started, so the token below finds the main analytics ready.
  const adid = await within(5000, knownAdid());
  const vendorId = await device.vendorId().catch(() => null);
  const token = await within(5000, messaging.getToken());
  if (token) {
    mainAnalytics.userSet({ fcm_id: token });
    mainAnalytics.setSuperProperties({ fcm_id: token });
  }
  const appInstanceId = await within(3000, cloud.appInstanceId());
  await postDeviceInfo({
    uid,
    current_timezone_minute_offset: String(-new Date().getTimezoneOffset()),
    device_token: token,
    gaid: advertisingId,
    idfv: vendorId,
    idfa: advertisingId,
    adjust_id: adid,
    app_instance_id: appInstanceId,
  }).catch((error) => appLogWarning('The device was not reported', error));
}
