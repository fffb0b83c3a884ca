import { beforeEach, expect, test, vi } from 'vitest';
import { backend } from '../../tests/backend';
import { secondAnalytics } from '../platform/analytics';
import { appState } from './app-state';
import { applyRemoteConfig, configListener, loadAppState } from './remote-config';
import { remoteConfigEnvelope } from './remote-config-record';

const envelope = (time: number, switches: object = {}, more: object = {}) => ({
  get_time: time,
  config_object: { init_model_id: '-1', ...switches },
  ...more,
});
const message = (...about: Parameters<typeof envelope>) => JSON.stringify({ type: 'config', data: envelope(...about) });

beforeEach(async () => {
  await backend.reset();
  appState.remoteConfig.value = undefined;
  appState.initialModelId.value = undefined;
  appState.configUpdatedFromServer.value = false;
});

test('takes only what is newer than the configuration that the app started with', () => {
  const hear = configListener(remoteConfigEnvelope.read(envelope(100)));
  const adSwitch = () => appState.remoteConfig.value?.config.adSwitch;
  for (const bad of ['{"type":"conf', '7', '{"type":"other"}', '{}', '{"type":"config","data":{"get_time":200}}'])
    hear(bad);
  hear(message(100, { ad_switch: true }));
  expect([adSwitch(), appState.configUpdatedFromServer.value]).toEqual([undefined, false]);
  hear(message(101, { ad_switch: true }));
  expect([adSwitch(), appState.configUpdatedFromServer.value]).toEqual([true, true]);
});

test('tells analytics of a configuration only when a switch has changed', () => {
  const track = vi.spyOn(secondAnalytics, 'track');
  const hear = configListener(undefined);
  hear(message(1, { ad_switch: true }, { config_code: 'b' }));
  hear(message(2, { ad_switch: true }, { config_code: 'b', is_default: true }));
  hear(message(3, { ad_switch: false }, { config_code: 'b' }));
  const setup = { config_code: 'b', is_attribution: false, is_default: false, current_route: '' };
  expect(track.mock.calls).toEqual([
    ['apply_setup', setup],
    ['apply_setup', setup],
  ]);
});

test.each([
  ['-1', 7],
  [undefined, 0],
  ['30013', 30013],
  ['', undefined],
  ['soon', undefined],
])('an initial template of %j gives %j', (id, expected) => {
  appState.initialModelId.value = 7;
  applyRemoteConfig(remoteConfigEnvelope.read(envelope(1, { init_model_id: id })), false);
  expect(appState.initialModelId.value).toBe(expected);
});

test('follows the stream after it broke in the middle of a message, and takes the blocked words', async () => {
  await backend.answer({ path: '/nsfw_words', status: 200, body: [' Foo ', 'foo', 'BAR'] });
  const cut = `data: ${message(Number.MAX_SAFE_INTEGER, { show_rate_page: true }).slice(0, -4)}`;
  await backend.answer({ path: '/config/Harvolk/sse', status: 200, body: cut });
  loadAppState();
  await vi.waitFor(() => expect(appState.blockedWords.value).toEqual(new Set(['foo', 'bar'])), 10_000);
  await vi.waitFor(async () => expect(await backend.requests('/config/Harvolk/sse')).toHaveLength(2), 10_000);
  await backend.stream({ type: 'config', data: envelope(Number.MAX_SAFE_INTEGER, { is_push_test: true }) });
  await vi.waitFor(() => expect(appState.isPushTest.value).toBe(true), 10_000);
  expect(appState.remoteConfig.value?.config.showRatePage).toBeUndefined();
});
