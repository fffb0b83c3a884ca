import { appLog, appLogError, appLogWarning } from '../common/logger';
import { wholeNumber } from '../common/numbers';
import { json, optional, record, required, text, textMap } from '../common/record';
import { appStorage } from '../data/app-storage';
import { appRouter } from '../navigation/routes';
import { mainAnalytics } from '../platform/analytics';
import { followEvents } from '../platform/event-stream';
import { receiveMessage } from '../platform/messaging';
import { setAnalyticsSuperProperties, track } from '../tracking/events';
import { eventsUrl } from './addresses';
import { fetchBlockedWords } from './api/lists';
import { appState } from './app-state';
import { commonHeaders, currentDeviceId } from './common-headers';
import { type RemoteConfigEnvelope, remoteConfigEnvelope } from './remote-config-record';

const storedUnder = 'Kestrow_config';

/** These change with every delivery and say nothing about the switches. */
const incidental = ['get_time', 'is_attribution', 'is_default'];

function flatten(envelope: RemoteConfigEnvelope): Record<string, unknown> {
  const { config_object: switches, ...about } = remoteConfigEnvelope.write(envelope) as Record<string, unknown>;
  return { ...about, ...(switches as object) };
}

/** The first key in which two configurations really differ. */
function differenceOf(a: RemoteConfigEnvelope, b: RemoteConfigEnvelope): string | undefined {
  const [before, after] = [flatten(a), flatten(b)];
  const key = Object.keys(before).find((name) => !incidental.includes(name) && before[name] !== after[name]);
  if (key) appLog(`xxx::${key}::${before[key]}::${after[key]}`);
  return key;
}

/** Puts a configuration into force. One that came from the server is also told to analytics and kept for the next start. */
export function applyRemoteConfig(envelope: RemoteConfigEnvelope, isFromServer: boolean): void {
  const current = appState.remoteConfig.value;
  if (current && !differenceOf(current, envelope)) return;
  appState.remoteConfig.value = envelope;
  if (isFromServer) {
    track('apply_setup', {
      config_code: envelope.configCode,
      is_attribution: envelope.isAttribution,
      is_default: envelope.isDefault,
      current_route: appRouter.currentRouteName,
    });
    appStorage
      .write(storedUnder, remoteConfigEnvelope, envelope)
      .catch((error) => appLog(`The configuration was not stored: ${error}`));
  }
  tellAnalytics(envelope, isFromServer).catch((error) => appLogWarning('The experiment was not told', error));
  const { initialModelId } = envelope.config;
  if (initialModelId !== '-1') appState.initialModelId.value = wholeNumber(initialModelId);
}

/** The first configuration of a start is there before the main analytics, whose answer is worth waiting for. */
async function tellAnalytics({ configCode, group }: RemoteConfigEnvelope, isFromServer: boolean): Promise<void> {
  const known = await mainAnalytics.getSuperProperties();
  if (group !== undefined) setAnalyticsSuperProperties({ Kestrows_group: group });
  if (!isFromServer || configCode === undefined || known.config_code === configCode) return;
  mainAnalytics.userSet({ config_code: configCode });
  mainAnalytics.setSuperProperties({ config_code: configCode });
}

const streamMessage = record({ type: optional('type', text), data: optional('data', json) });
const pushMessage = record({
  title: optional('title', text),
  body: optional('body', text),
  data: required('data', textMap),
});

/** Hears the messages of the configuration stream. Only what is newer than the start's own configuration counts. */
export function configListener(startedWith: RemoteConfigEnvelope | undefined): (message: string) => void {
  let isConnected = false;
  return (message) => {
    appLog(message);
    try {
      const { type, data } = streamMessage.read(JSON.parse(message));
      if (type === 'connect' && !isConnected) {
        isConnected = true;
        track('sse_connected');
      }
      if (type === 'push') {
        receiveMessage(pushMessage.read(data)).catch((error) => appLogWarning('A message was not shown', error));
      }
      if (type !== 'config') return;
      const envelope = remoteConfigEnvelope.read(data);
      if (envelope.issuedAt <= (startedWith?.issuedAt ?? 0)) return;
      appState.configUpdatedFromServer.value = true;
      applyRemoteConfig(envelope, true);
    } catch (error) {
      appLogError('A message of the configuration stream can not be used', error);
    }
  };
}

async function followRemoteConfig(): Promise<void> {
  const stored = await appStorage.read(storedUnder, remoteConfigEnvelope).catch((error) => {
    appLogWarning('The stored configuration can not be read', error);
    return undefined;
  });
  if (stored) applyRemoteConfig(stored, false);
  await followEvents({
    request: () => ({
      url: `${eventsUrl}/config/Harvolk/sse?uid=${encodeURIComponent(currentDeviceId())}`,
      headers: { ...commonHeaders(), Accept: 'text/event-stream', 'Cache-Control': 'no-cache' },
    }),
    onMessage: configListener(stored),
    retryEvery: 2000,
  });
}

async function loadBlockedWords(): Promise<void> {
  appState.blockedWords.value = await fetchBlockedWords();
}

/** Starts what the backend decides; nothing waits for it, and without a network the last good state stands. */
export function loadAppState(): void {
  loadBlockedWords().catch((error) => appLogWarning('The blocked words did not come', error));
  followRemoteConfig().catch((error) => appLogError('The configuration is not followed', error));
}
