import { useEffect, useRef } from 'react';
import { useValue } from '../../common/signals';
import { useTexts } from '../../l10n/texts';
import { useEscape, useMayLeave, usePageState } from '../../navigation/NavigatorView';
import { hostWindow } from '../../platform/window';
import { TabStack } from '../../ui/TabStack';
import { showIconToast } from '../../ui/toasts';
import { homeTabs } from '../home-tabs';
import { endDeleteMode, WorksPage } from '../works';
import styles from './HomePage.module.css';
import { HomeTab } from './HomeTab';
import { SettingsPanel } from './SettingsPanel';
import { TabBar } from './TabBar';
import { meetWorksNews } from './works-news';

/** The first page that people see: the feed and their own works, with a panel beside them. */
export function HomePage() {
  const selected = useValue(homeTabs.selected);
  const isMenuOpen = useValue(homeTabs.sideMenu);
  useBackRule();
  // The other tab opens at once, and home itself doesn't wait for its code.
  useEffect(() => {
    const idle = requestIdleCallback(() => void WorksPage.preload().catch(() => undefined));
    return () => cancelIdleCallback(idle);
  }, []);
  usePageState(() => ({ dispose: homeTabs.selected.subscribe((tab) => tab === 1 && meetWorksNews()) }));
  return (
    <main className={styles.page} data-menu={isMenuOpen || undefined}>
      <aside className={styles.menu} inert={!isMenuOpen}>
        <SettingsPanel />
      </aside>
      <div className={styles.content}>
        <div className={styles.tabs} inert={isMenuOpen}>
          <TabStack selected={selected} tabs={[() => <HomeTab />, () => <WorksPage />]} />
          <TabBar />
        </div>
        {isMenuOpen && <CloseMenu />}
      </div>
    </main>
  );
}

/** What home itself has opened. Gives false when there is nothing. */
function closeOwn(): boolean {
  if (endDeleteMode()) return true;
  const isMenuOpen = homeTabs.sideMenu.peek();
  homeTabs.sideMenu.value = false;
  return isMenuOpen;
}

/** Back closes the panel; after that, only a second one within three seconds leaves the app. */
function useBackRule(): void {
  const texts = useTexts();
  const lastBack = useRef(-Infinity);
  useEscape(closeOwn);
  useMayLeave(() => {
    if (closeOwn()) return false;
    if (performance.now() - lastBack.current <= 3000) return hostWindow.moveToBackground();
    lastBack.current = performance.now();
    showIconToast(texts.pressAgainToExit);
    return false;
  });
}

function CloseMenu() {
  const texts = useTexts();
  return (
    <button
      className={styles.closeMenu}
      aria-label={texts.back}
      onClick={() => {
        homeTabs.sideMenu.value = false;
      }}
    />
  );
}
