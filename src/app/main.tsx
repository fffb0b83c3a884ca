import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { followLocale } from '../l10n/texts';
import { followInBrowserHistory } from '../navigation/browser-history';
import { appRouter, splashRoute } from '../navigation/routes';
import { hostWindow } from '../platform/window';
import '../ui/theme.css';
import { RootView } from './RootView';
import { startup } from './startup-tasks';

/** Starts the app: its start-up tasks run while the first page is already on the screen. */
export async function main(): Promise<void> {
  await hostWindow.lockPortrait();
  startup.start();
  followLocale();
  appRouter.go(splashRoute);
  followInBrowserHistory(appRouter);
  createRoot(document.getElementById('root') as HTMLElement).render(
    <StrictMode>
      <RootView />
    </StrictMode>,
  );
}
