/*
 * Puts the saved photos and the clips side by side as two tabs under one bar. Which of them is
 * open lives in the homeTabs.works signal, not in the page: swiping and tapping the strip both
 * write it, and the page follows. One number picks the page, the label and the WorksTab value, so
 * the order of all three has to agree.
 */
import { useEffect } from 'react';
import { useValue } from '../../../common/signals';
import { WorksTab } from '../../../data/codes';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { track } from '../../../tracking/events';
import { PagedTabBody } from '../../../ui/PagedTabBody';
import { TabStrip } from '../../../ui/TabStrip';
import { homeTabs, toggleSideMenu } from '../../home-tabs';
import { videoWorks } from '../video-works';
import { AiWorksTab } from './AiWorksTab';
import { SavedPhotosTab } from './SavedPhotosTab';
import styles from './WorksPage.module.css';

/** Everything that the app has made for the user. */
export function WorksPage() {
  const texts = useTexts();
  const tab = useValue(homeTabs.works);
  // The empty list of dependencies ties the event to the mount, so changing tabs doesn't send it
  // again.
  useEffect(() => track('AIDAUuser_Profile'), []);
  // Whoever sees the list sees what went wrong.
  useEffect(() => {
    // This runs on entering the tab and also when the page is mounted with it open; the photo tab
    // leaves the failures unread.
    if (tab === WorksTab.aiWorks) videoWorks.markFailuresRead();
  }, [tab]);

  function select(next: number): void {
    homeTabs.works.value = next;
  }

  return (
    <div className={styles.page}>
      <PagedTabBody page={tab} onPage={select} pages={[<SavedPhotosTab key="photos" />, <AiWorksTab key="works" />]} />
      <header className={styles.bar}>
        <TabStrip tabs={[texts.myPhotos, texts.myVideos]} selected={tab} onSelect={select} mark="short" />
        <button
          aria-label={texts.shareMore}
          onClick={() => {
            haptics.light();
            toggleSideMenu();
          }}
        >
          <img src="/assets/images/ic_more_action.png" width={33} height={33} alt="" />
        </button>
      </header>
    </div>
  );
}
