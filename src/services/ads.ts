/*
 * Initializes the advertising plugin, sets its debugging options and the user id, and logs the
 * configuration it got. A failed initialization is logged instead of thrown, so the calls after it
 * run either way.
 */
import { appLogError, appLogInfo } from '../common/logger';
import { appPrefs } from '../data/settings';
import { ads } from '../platform/ads';
import { buildSetting } from '../platform/build-settings';

export async function startAds(): Promise<void> {
  const configuration = await ads
    .initialize({ plugin_version: buildSetting('ADS_VERSION'), sdk_key: buildSetting('ADS_KEY') })
    .catch((error) => appLogError('The ads did not start', error));
  ads.setVerboseLogging({ value: false });
  ads.setCreativeDebuggerEnabled({ value: false });
  ads.setUserId({ value: appPrefs.deviceId.get() ?? '' });
  appLogInfo(`Ads initialized: ${JSON.stringify(configuration)}`);
}
