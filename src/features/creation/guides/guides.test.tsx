import { beforeEach, expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { initAppDirectories } from '../../../data/directories';
import { appPrefs } from '../../../data/settings';
import { NavigatorView } from '../../../navigation/NavigatorView';
import { page } from '../../../navigation/page-table';
import {
  appRouter,
  goHome,
  homeRoute,
  imageToVideoDoubleGuideRoute,
  imageToVideoSingleGuideRoute,
} from '../../../navigation/routes';
import { preferences } from '../../../platform/preferences';
import '../../../ui/theme.css';
import { OnePhotoGuidePage } from './OnePhotoGuidePage';
import { TwoPhotosGuidePage } from './TwoPhotosGuidePage';
import { isUserHelpPending } from './user-help';

const pages = new Map([
  page(homeRoute, () => null),
  page(imageToVideoSingleGuideRoute, OnePhotoGuidePage),
  page(imageToVideoDoubleGuideRoute, TwoPhotosGuidePage),
]);
const shown = () => ({ one: appPrefs.imageToVideoGuideShown.get(), two: !isUserHelpPending('hugCreateGuide') });

beforeEach(async () => {
  await initAppDirectories();
  await preferences.load();
  await appPrefs.imageToVideoGuideShown.remove();
  await appPrefs.userHelp.remove();
});

test.each([
  ['one photo', imageToVideoSingleGuideRoute, { one: true, two: false }],
  ['two photos', imageToVideoDoubleGuideRoute, { one: false, two: true }],
])('the guide for %s is noted as shown, and closes at a tap once all is said', async (_, route, noted) => {
  goHome();
  const screen = await render(<NavigatorView navigator={appRouter} pages={pages} failedPage="Failed" />);
  void appRouter.push(route);
  const title = screen.getByRole('heading', { name: 'Upload Photos Like This' });
  await expect.element(title).toBeInTheDocument();
  expect(shown()).toEqual(noted);
  expect(isUserHelpPending('createTipsForV2V')).toBe(true);

  const tap = () => document.elementFromPoint(60, 200)?.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  tap();
  expect(appRouter.currentRouteName).toBe(route.path);
  for (const animation of document.getAnimations()) animation.finish();
  await expect.element(screen.getByRole('button')).toBeEnabled();
  tap();
  expect(appRouter.currentRouteName).toBe(homeRoute.path);
});
