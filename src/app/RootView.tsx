import { NavigatorView } from '../navigation/NavigatorView';
import { appRouter } from '../navigation/routes';
import { DebugOverlay } from '../ui/DebugOverlay';
import { ToastLayer } from '../ui/toasts';
import { FailedPage } from './FailedPage';
import { pages } from './pages';

/** Everything on the screen: the open pages and popups, the toasts above them, and the developers' log on top. */
export function RootView() {
  return (
    <>
      <NavigatorView navigator={appRouter} pages={pages} failedPage={<FailedPage />} />
      <ToastLayer />
      {import.meta.env.DEV && <DebugOverlay />}
    </>
  );
}
