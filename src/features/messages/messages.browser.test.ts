import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { loaded } from '../../common/load-state';
import { signal } from '../../common/signals';
import { makeDrawModel } from '../../data/draw-model';
import { homeTabModel } from '../../data/home-config';
import type { Layer } from '../../navigation/navigator';
import { appRouter, goHome } from '../../navigation/routes';
import { messaging } from '../../platform/messaging';
import { preferences } from '../../platform/preferences';
import { type HomeContent, homeCatalog } from '../catalog';
import { homeTabs, selectHomeTab } from '../home-tabs';
import { followMessages, openLaunch } from './index';

const textToVideo = makeDrawModel({ id: 30013, type: 2 });
vi.spyOn(homeCatalog, 'settled').mockResolvedValue();
vi.spyOn(homeCatalog, 'templateById').mockImplementation((id) => (id === 30013 ? textToVideo : undefined));
const content = vi.spyOn(homeCatalog, 'content', 'get');
const now = vi.spyOn(performance, 'now');
const heard = vi.spyOn(messaging, 'onOpened');

/** Taps that come too fast don't count. */
const wait = () => now.mockReturnValue(performance.now() + 1000);

beforeAll(async () => {
  const tabs = [homeTabModel.read({ tab_name: 'Trending', tab_id: 'trending' })];
  content.mockReturnValue(signal(loaded({ tabs, aiPhotoTabs: [] } as unknown as HomeContent)));
  await preferences.load();
  followMessages();
});
beforeEach(() => {
  wait();
  goHome();
  selectHomeTab(0);
});

const tap = (data: Record<string, string>) => heard.mock.calls[0]?.[0]({ data });
const place = () => `${appRouter.currentRouteName} ${homeTabs.selected.peek()}`;
const extras = (wanted: unknown) => ({ te_extras: JSON.stringify({ passthrough_params: wanted }) });

const clip = { render_request_id: 'clip' };
const cases: [Record<string, string>, string][] = [
  [extras({ model_id: 30013, tab_name: 'Trending' }), '/group 0'],
  [extras({ model_id: '30013' }), '/Zarn/text2video 0'],
  [{ ...extras(undefined), nav_id: '2' }, '/ 1'],
  [{ te_extras: 'no JSON', nav_id: '2' }, '/ 0'],
  [{ te_extras: '[]', nav_id: '2' }, '/ 0'],
  [{ tab_name: '', model_id: '30013', ...clip }, '/Zarn/text2video 0'],
  [{ tab_name: 'Unknown', nav_id: '2' }, '/ 0'],
  [{ model_id: '99', nav_id: '2' }, '/ 0'],
  [{ ...clip, url: 'https://a.example' }, '/ 1'],
  [{ url: 'https://a.example', nav_id: '2' }, '/web/activity 0'],
  [{ url: 'javascript:alert(1)' }, '/ 0'],
  [{ nav_id: 'x' }, '/ 0'],
  [{}, '/ 0'],
];

test.each(cases)('a tap on a message with %j leads to "%s"', async (data, expected) => {
  tap(data);
  await vi.waitFor(() => expect(place()).toBe(expected));
  // Nothing comes after that.
  await new Promise((resolve) => setTimeout(resolve));
  expect(place()).toBe(expected);
});

test('a tapped message closes what lies on home, but takes nobody away from another page', async () => {
  const shown = appRouter.show(() => 'A dialog');
  tap({ tab_name: 'Trending' });
  await shown;
  await vi.waitFor(() => expect(place()).toBe('/group 0'));

  wait();
  tap({ model_id: '30013' });
  await new Promise((resolve) => setTimeout(resolve));
  expect(place()).toBe('/group 0');
});

test('of two messages that are tapped behind an overlay, the last one opens once that has gone', async () => {
  void appRouter.show(() => 'An overlay');
  const overlay = appRouter.top as Layer;
  overlay.mayLeave = () => false;
  tap({ url: 'https://a.example' });
  wait();
  tap(extras({ tab_name: 'Trending' }));
  await new Promise((resolve) => setTimeout(resolve));
  expect(appRouter.top).toBe(overlay);
  overlay.close();
  await vi.waitFor(() => expect(place()).toBe('/group 0'));
  expect(appRouter.layers.peek()).toHaveLength(2);
});

test('ten messages at once open one thing', async () => {
  for (let taps = 0; taps < 10; taps++) tap({ url: 'https://a.example' });
  await vi.waitFor(() => expect(place()).toBe('/web/activity 0'));
  expect(appRouter.layers.peek()).toHaveLength(2);
});

test.each([
  ['/', false, '/ 0'],
  ['/photo-lab/img2img/30013', true, '/Zarn/text2video 0'],
  ['/photo-lab/img2img/99?nav_id=2', true, '/ 1'],
  [`/#message?${new URLSearchParams(extras({ tab_name: 'Trending' }))}`, true, '/group 0'],
  ['/?url=https://a.example', true, '/web/activity 0'],
  ['/?url=assets/legal/unpublished.html', true, '/ 0'],
  ['/#message?url=asset://assets/legal/unpublished.html', true, '/ 0'],
])('an app that was opened at %s is led by that once: %s', async (address, isLed, expected) => {
  const before = location.href;
  history.replaceState(null, '', address);
  const answers = [await openLaunch(), await openLaunch()];
  expect(location.href).toBe(new URL('/', before).href);
  history.replaceState(null, '', before);
  expect(answers).toEqual([isLed, false]);
  expect(place()).toBe(expected);
});
