import { beforeEach, expect, test, vi } from 'vitest';
import { clearSettings } from '../../tests/settings';
import type { AdEvent, AdKind } from '../platform/ads';
import { mainAnalytics } from '../platform/analytics';
import { attribution } from '../platform/attribution';
import { placementOf, trackAd } from './ad-events';

beforeEach(clearSettings);

test.each<[AdKind, AdEvent, [name: string, params: object][]]>([
  ['interstitial', 'displayed', [['ai_interstitial_onAdDisplayed', { displayName: 'Interstitial', inter_scence: 8 }]]],
  ['interstitial', 'rewarded', []],
  ['interstitial', 'loadFailed', [['ai_interstitial_onAdLoadFailed', { errorCode: 'NO_FILL', message: 'None' }]]],
  [
    'rewarded',
    'displayed',
    [
      ['ai_reward_onAdDisplayed', { reward_scence: 8, uuid: expect.any(String) }],
      ['ai_reward_onRewardedVideoStarted', { displayName: 'Rewarded', revenue: 0.02 }],
    ],
  ],
])('of an ad (%s), "%s" is told', (kind, event, told) => {
  const tell = vi.spyOn(mainAnalytics, 'track').mockClear();
  const ad = { adUnitId: 'unit', networkName: 'network', revenue: 0.02, placement: placementOf('remove') };
  trackAd(kind, event, ad, { code: 'NO_FILL', message: 'None' });
  expect(tell.mock.calls).toMatchObject(told);
});

test('the third rewarded ad is a milestone', () => {
  const tell = vi.spyOn(attribution, 'trackEvent').mockClear();
  const ad = { adUnitId: 'unit', networkName: 'network', revenue: 0.02, placement: placementOf('DRAW') };
  for (let count = 0; count < 4; count++) trackAd('rewarded', 'displayed', ad);
  expect(tell.mock.calls.map(([token]) => token)).toEqual(['adsr03']);
});
