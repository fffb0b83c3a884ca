/*
 * Starts the attribution service, passes what it finds to the backend and applies the
 * configuration that comes back. The start sets the ids first, then initializes the service with
 * its callbacks, and at the end reports what is known by then. When an attribution arrives later,
 * it goes to the backend the same way, and also to the user's analytics profile and into an event.
 */
import { appLogWarning } from '../common/logger';
import { appPrefs } from '../data/settings';
import { appRouter } from '../navigation/routes';
import { postAttribution } from '../net/api/users';
import { currentDeviceId } from '../net/common-headers';
import { applyRemoteConfig } from '../net/remote-config';
import { mainAnalytics } from '../platform/analytics';
import { type AttributionData, attribution } from '../platform/attribution';
import { buildSetting } from '../platform/build-settings';
import { present, track } from '../tracking/events';
import { reportDeviceInfo } from './device-report';

/** The backend chooses the configuration by the advertisement that led to the installation. */
async function reportAttribution(data: AttributionData, adid: string | null): Promise<void> {
  try {
    applyRemoteConfig(await postAttribution(data, adid), true);
  } catch (error) {
    // Caught here because one caller doesn't wait for the report, where an error would become an
    // unhandled rejection; for the start, a failed report is no failure either.
    appLogWarning('The attribution was not reported', error);
  }
}

/** What the other network tells of itself; unreadable, it must not cost us the rest. */
function readReferrer(referrer: string): unknown {
  try {
    return JSON.parse(referrer);
  } catch {
    // Looks to the caller the same as having no referrer.
    return undefined;
  }
}

/** The service has found out which advertisement it was. */
async function onAttributionReceived(data: AttributionData, startedAt: number): Promise<void> {
  const adid = await attribution.getAdid();
  // Awaited, so that the id is stored before the two reports below begin. A missing id leaves the
  // stored one as it is.
  if (adid) await appPrefs.attributionId.set(adid);
  // Neither report is awaited, so the analytics below don't depend on how long they take.
  void reportDeviceInfo();
  void reportAttribution(data, adid);
  const { adgroup, campaign, network, creative, fbInstallReferrer } = data;
  // When there is an install referrer, it decides the network's name, whatever network the data
  // itself gives.
  const campaignInfo = {
    client_adgroup_name: adgroup,
    client_campaign_name: campaign,
    client_network_name: fbInstallReferrer ? 'facebook' : network,
    client_creative_name: creative,
    client_fb_data: fbInstallReferrer ? readReferrer(fbInstallReferrer) : undefined,
  };
  mainAnalytics.userSet(present(campaignInfo));
  // The interval is in seconds with two decimals: 12,344 ms become 1234.4, are rounded to 1234 and
  // give 12.34. For that, the start must be given in milliseconds on the clock of Date.now.
  track('AInewuser_adjust_attinfo', {
    ...campaignInfo,
    get_interval: Math.round((Date.now() - startedAt) / 10) / 100,
    current_route: appRouter.currentRouteName,
  });
}

/** Starts the service that knows which advertisement led to the installation, and reports what it knows by now. */
export async function startAttribution(startedAt: number): Promise<void> {
  // These come before initSdk, so that the service has the ids from its start.
  attribution.addGlobalCallbackParameter('ta_distinct_id', await mainAnalytics.getDistinctId());
  attribution.addGlobalCallbackParameter('ta_account_id', await mainAnalytics.getDeviceId());
  attribution.addGlobalCallbackParameter('sa_distinct_id', currentDeviceId());
  attribution.initSdk({
    settings: {
      appToken: buildSetting('ATTRIBUTION_TOKEN'),
      environment: 'production',
      logLevel: 'suppress',
      attConsentWaitingInterval: 60,
      isCostDataInAttributionEnabled: true,
      isSendingInBackgroundEnabled: true,
    },
    onAttribution: (data) =>
      void onAttributionReceived(data, startedAt).catch((error) =>
        appLogWarning('The attribution was not told', error),
      ),
    onSession: ({ adid }) => void (adid && appPrefs.attributionId.set(adid)),
  });
  // With no attribution known yet, an empty object is sent, so the backend is asked for a
  // configuration in any case. The start ends only when the answer has been applied or the failure
  // logged.
  await reportAttribution((await attribution.getAttribution()) ?? {}, await attribution.getAdid());
}
