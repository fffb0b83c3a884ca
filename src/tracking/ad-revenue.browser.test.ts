import { expect, test, vi } from 'vitest';
import { clearSettings } from '../../tests/settings';
import { appPrefs } from '../data/settings';
import { attribution } from '../platform/attribution';
import { trackAdRevenue } from './ad-revenue';

const day = 86_400_000;
const ad = { adUnitId: 'unit', networkName: 'network', revenue: 0.02, placement: '{"scene":"DRAW"}' };

test.each([
  ['the first day', day, ['rev001', 'rev001'], ['rev001', 'rev001', 'rev003', 'one003']],
  ['the second', day + 1, [], []],
])('on %s two ads are told by their steps', async (_, age, first, second) => {
  await clearSettings();
  await appPrefs.launchTime.set(1);
  const tell = vi.spyOn(attribution, 'trackEvent');
  for (const steps of [first, second]) {
    tell.mockClear();
    trackAdRevenue(ad, 1 + age);
    expect(tell.mock.calls.map(([token]) => token)).toEqual(steps);
  }
  tell.mockClear();
  trackAdRevenue({ ...ad, revenue: 0.46 }, 7 * day);
  expect(tell.mock.calls.map(([token]) => token)).toEqual(['rvw050']);
  expect(appPrefs.cumulativeAdRevenue.get()).toBe(0.5);
});
