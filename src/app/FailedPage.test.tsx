import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { NavigatorView } from '../navigation/NavigatorView';
import { lazyPage, page } from '../navigation/page-table';
import { appRouter, homeRoute, searchRoute } from '../navigation/routes';
import { FailedPage } from './FailedPage';

function Broken(): never {
  throw new Error('broken');
}

test('a page that fails can be left, and the home page gets another try', async () => {
  let tries = 0;
  const load = async () => {
    if (!tries++) throw new Error('The network is down.');
    return () => 'Home';
  };
  appRouter.go(homeRoute);
  const pages = new Map([lazyPage(homeRoute, load), page(searchRoute, Broken)]);
  const screen = await render(<NavigatorView navigator={appRouter} pages={pages} failedPage={<FailedPage />} />);
  await screen.getByRole('button', { name: 'Continue' }).click();
  await expect.element(screen.getByText('Home')).toBeVisible();

  void appRouter.push(searchRoute);
  await screen.getByRole('button', { name: 'Continue' }).click();
  await expect.element(screen.getByText('Home')).toBeVisible();
  expect(appRouter.currentRouteName).toBe('/');
});
