import type { ReactNode } from 'react';
import { render } from 'vitest-browser-react';
import { NavigatorView } from '../navigation/NavigatorView';
import { page } from '../navigation/page-table';
import { appRouter, homeRoute, searchRoute } from '../navigation/routes';
import './theme.css';
import { ToastLayer } from './toasts';

/** Opens a view as the app's only page; `searchRoute` leads to an empty one. */
export async function renderPage(View: () => ReactNode): ReturnType<typeof render> {
  appRouter.go(homeRoute);
  const pages = new Map([page(homeRoute, View), page(searchRoute, () => 'Another page')]);
  return render(
    <div id="root">
      <NavigatorView navigator={appRouter} pages={pages} failedPage="Failed" />
      <ToastLayer />
    </div>,
  );
}
