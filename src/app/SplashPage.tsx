import { useEffect, useState } from 'react';
import { systemClock } from '../common/clock';
import { appPrefs } from '../data/settings';
import { usePageSignal } from '../navigation/NavigatorView';
import { appRouter, goHome, welcomeRoute } from '../navigation/routes';
import { hostWindow } from '../platform/window';
import { LottieView } from '../ui/LottieView';
import styles from './SplashPage.module.css';
import { startup } from './startup-tasks';

/** Shows the logo while start-up ends, then leads home, or a new user to the welcome page. */
export function SplashPage() {
  const [isLoading, setLoading] = useState(false);
  const signal = usePageSignal();

  useEffect(() => {
    hostWindow.setSystemBars(['top', 'bottom'], true);
    hostWindow.releaseFirstFrame();
    // Development draws every effect twice; the first round must not go on.
    const round = new AbortController();
    void leadOn(setLoading, AbortSignal.any([signal, round.signal])).catch(() => undefined);
    return () => round.abort();
  }, [signal]);

  return (
    <main className={styles.page}>
      <img src="/assets/images/ic_flash_logo.webp" width={160} height={160} alt="Vexa AI" />
      <div className={styles.loading} data-shown={isLoading || undefined}>
        {isLoading && <LottieView src="/assets/lottie/stars_loading.json" />}
      </div>
    </main>
  );
}

/** Rejects when the signal aborts: the page has gone. */
async function leadOn(setLoading: (isLoading: boolean) => void, signal: AbortSignal): Promise<void> {
  await systemClock.sleep(1000, signal);
  setLoading(true);
  await startup.finished;
  await systemClock.sleep(3800, signal);
  setLoading(false);
  await systemClock.sleep(200, signal);
  if (appPrefs.guideShown.get()) goHome();
  else appRouter.go(welcomeRoute);
}
