import { type ReactNode, StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { appLogError } from '../common/logger';
import { closeAppDatabase } from '../data/app-database';
import { followLocale } from '../l10n/texts';
import { followInBrowserHistory } from '../navigation/browser-history';
import { preloadPage } from '../navigation/page-table';
import { appRouter, splashRoute } from '../navigation/routes';
import { appTab } from '../platform/app-tab';
import { files } from '../platform/files';
import { hostWindow } from '../platform/window';
import { sessionTracker } from '../tracking/session';
import { scrollWithMouse } from '../ui/mouse-scroll';
import '../ui/theme.css';
import { NoFilesPage } from './NoFilesPage';
import { OtherTabPage } from './OtherTabPage';
import { pages } from './pages';
import { RootView } from './RootView';
import { routeAfterSplash } from './SplashPage';
import { startup } from './startup-tasks';

const root = createRoot(document.getElementById('root') as HTMLElement);
const show = (view: ReactNode): void => root.render(<StrictMode>{view}</StrictMode>);

/** Starts the app: its start-up tasks run while the first page is already on the screen. */
export async function main(): Promise<void> {
  await hostWindow.lockPortrait();
  hostWindow.forgoPictureMenu();
  hostWindow.forgoDroppedFiles();
  scrollWithMouse();
  followLocale();
  if (!(await files.areSupported())) {
    hostWindow.releaseFirstFrame();
    return show(<NoFilesPage />);
  }
  if (appTab.wasSentAway()) {
    hostWindow.releaseFirstFrame();
    await new Promise<void>((resolve) => show(<OtherTabPage onContinue={resolve} />));
  }
  await appTab.claim(() => Promise.all([files.idle(), closeAppDatabase()]));
  startup.start();
  sessionTracker.start().catch((error) => appLogError('There is no session', error));
  startup.finished.then(() => preloadPage(pages, routeAfterSplash())).catch(() => undefined);
  appRouter.go(splashRoute);
  followInBrowserHistory(appRouter);
  show(<RootView />);
}
