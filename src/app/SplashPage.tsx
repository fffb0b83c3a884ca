import { useEffect, useState } from 'react';
import { systemClock } from '../common/clock';
import { appLogError } from '../common/logger';
import { appPrefs } from '../data/settings';
import { usePageSignal } from '../navigation/NavigatorView';
import { appRouter, goHome, homeRoute, welcomeRoute } from '../navigation/routes';
import { hostWindow } from '../platform/window';
import { track } from '../tracking/events';
import { LottieView } from '../ui/LottieView';
import styles from './SplashPage.module.css';
import { startup } from './startup-tasks';

/** Shows the logo while start-up ends, then leads home, or a new user to the welcome page. */
export function SplashPage() {
  const [stars, setStars] = useState<'none' | 'shown' | 'fading'>('none');
  const signal = usePageSignal();

  useEffect(() => {
    hostWindow.setSystemBars(['top', 'bottom'], true);
    hostWindow.releaseFirstFrame();
    // Development draws every effect twice; the first round must not go on.
    const round = new AbortController();
    const end = AbortSignal.any([signal, round.signal]);
    leadOn(setStars, end).catch((error) => {
      if (end.aborted) return;
      appLogError('The splash page failed', error);
      goHome();
    });
    return () => round.abort();
  }, [signal]);

  return (
    <main className={styles.page}>
      <img src="/assets/images/ic_flash_logo.webp" width={160} height={160} alt="Vexa AI" />
      <div className={styles.loading} data-shown={stars === 'shown' || undefined}>
        {stars !== 'none' && <LottieView src="/assets/lottie/stars_loading.json" />}
      </div>
    </main>
  );
}

/** An ad was still on the screen when the last run ended, so its drawing never came. */
function tellOfLastAd(): void {
  if (!appPrefs.adShowing.get()) return;
  void appPrefs.adShowing.set(false);
  track('draw_failed', { drawfail_reason: 'ads_exit' });
}

/** Home, or for a new user the greeting. */
export const routeAfterSplash = () => (appPrefs.guideShown.get() ? homeRoute : welcomeRoute);

/** Rejects when the signal aborts: the page has gone. */
async function leadOn(setStars: (stars: 'shown' | 'fading') => void, signal: AbortSignal): Promise<void> {
  await systemClock.sleep(1000, signal);
  setStars('shown');
  await startup.finished;
  tellOfLastAd();
  track('AInewuser_openapp');
  await systemClock.sleep(3800, signal);
  setStars('fading');
  await systemClock.sleep(200, signal);
  appRouter.go(routeAfterSplash());
}
