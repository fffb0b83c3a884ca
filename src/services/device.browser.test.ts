import { beforeEach, expect, test, vi } from 'vitest';
import { backend } from '../../tests/backend';
import { clearSettings, settingsStored } from '../../tests/settings';
import { TestClock } from '../common/test-clock';
import { appPrefs } from '../data/settings';
import { mainAnalytics, secondAnalytics } from '../platform/analytics';
import { type AttributionData, attribution } from '../platform/attribution';
import { device } from '../platform/device';
import { messaging } from '../platform/messaging';
import { startAttribution } from './attribution';
import { ensureDeviceId } from './device-id';
import { reportDeviceInfo } from './device-report';

const adid = vi.spyOn(attribution, 'getAdid');
const bodies = async (path: string) => (await backend.requests(path)).map(({ body }) => body);

beforeEach(async () => {
  vi.clearAllMocks();
  await clearSettings();
  await backend.reset();
  adid.mockResolvedValue('adid');
});

test.each([
  ['0123456789abcdef', 'vexa-0123456789abcdef'],
  // The middle of the MD5 of 32 zero bytes.
  ['00'.repeat(32), 'vexa-8f4b72a86921468bf8e8'],
  ['a text of a phone', /^vexa-[a-f0-9]{16}$/],
  ['', /^vexa-[a-f0-9]{16}$/],
  [new Error('refused'), /^vexa-[a-f0-9]{16}$/],
])('a phone known as %j gives the id %s, told once', async (answer, expected) => {
  await appPrefs.deviceId.remove();
  const asked = vi.spyOn(device, 'deviceId');
  if (answer instanceof Error) asked.mockRejectedValue(answer);
  else asked.mockResolvedValue(answer);
  await ensureDeviceId();
  const id = appPrefs.deviceId.get();
  expect(id).toEqual(expect.stringMatching(expected));
  await ensureDeviceId();
  expect(appPrefs.deviceId.get()).toBe(id);
  await vi.waitFor(async () => expect(await bodies('/report_info')).toMatchObject([{ uid: id }]), 10_000);
});

test('the device report leaves out what is unknown, late or refused', async () => {
  const clock = new TestClock();
  vi.spyOn(device, 'advertisingId').mockResolvedValueOnce('ad');
  adid.mockReturnValueOnce(new Promise(() => undefined));
  vi.spyOn(messaging, 'getToken').mockRejectedValueOnce(new Error('refused'));
  const report = reportDeviceInfo(clock);
  await clock.turn(5000);
  await report;
  await appPrefs.attributionId.set('earlier');
  adid.mockResolvedValueOnce(null);
  await reportDeviceInfo();
  const common = {
    uid: appPrefs.deviceId.get(),
    current_timezone_minute_offset: String(-new Date().getTimezoneOffset()),
    app_instance_id: expect.any(String),
  };
  expect(await bodies('/report_info')).toEqual([
    { ...common, gaid: 'ad', idfa: 'ad' },
    { ...common, device_token: expect.any(String), adjust_id: 'earlier' },
  ]);
});

test.each([
  ['{"a":1}', { client_network_name: 'facebook', client_fb_data: { a: 1 } }],
  ['{broken', { client_network_name: 'facebook' }],
  [undefined, { client_network_name: 'net' }],
])('an advertisement with the referrer %j is told to all who count', async (fbInstallReferrer, told) => {
  let announce: (data: AttributionData) => void = () => undefined;
  vi.spyOn(attribution, 'initSdk').mockImplementation(({ onAttribution }) => {
    announce = onAttribution;
  });
  const user = vi.spyOn(mainAnalytics, 'userSet');
  const sent = vi.spyOn(secondAnalytics, 'track');
  await startAttribution(Date.now() - 1500);
  announce({ network: 'net', campaign: '', costAmount: Number.NaN, ...(fbInstallReferrer && { fbInstallReferrer }) });
  await vi.waitFor(async () => expect(await bodies('/users/report_attribution')).toHaveLength(2), 10_000);
  expect(await bodies('/users/report_attribution')).toEqual([
    { full_attribution_info: { adid: 'adid' } },
    { network: 'net', full_attribution_info: { adid: 'adid', ...(fbInstallReferrer && { fbInstallReferrer }) } },
  ]);
  await settingsStored();
  expect(user).toHaveBeenCalledWith({ client_campaign_name: '', ...told });
  const [, params] = sent.mock.calls.find(([name]) => name === 'AInewuser_adjust_attinfo') ?? [];
  expect(params).toMatchObject({ ...told, current_route: '' });
  expect(params?.get_interval).toBeGreaterThanOrEqual(1.5);
  expect(appPrefs.attributionId.get()).toBe('adid');
});
