/*
 * Shows the parts that pages are built from: app bars, failure views, a paged body under tabs, and
 * the footer in three states of a pull. The tab strip and `PagedTabBody` share one page index, so
 * a change in either moves the other. The first of the pages is a list that grows whenever its
 * scroll area asks for more, and the last button pushes a location through `appRouter`.
 */
import { useState } from 'react';
import { systemClock } from '../../src/common/clock';
import { useTexts } from '../../src/l10n/texts';
import { appRouter } from '../../src/navigation/routes';
import { BackAppBar } from '../../src/ui/BackAppBar';
import { LoadFailView } from '../../src/ui/LoadFailView';
import { LoadMoreScrollArea } from '../../src/ui/LoadMoreScrollArea';
import { PagedTabBody } from '../../src/ui/PagedTabBody';
import { SwipeMoreFooter } from '../../src/ui/SwipeMoreFooter';
import { TabStrip } from '../../src/ui/TabStrip';
import { State } from '../State';

/**
 * Starts with 8 rows and gains 10 with each load: 18, 28 and so on up to 98, then 100, where the
 * limit holds and further loads change nothing.
 */
function GrowingList() {
  const [length, setLength] = useState(8);
  async function loadMore(): Promise<void> {
    // Keeps the returned promise pending for half a second, so the scroll area has a load in
    // progress to deal with.
    await systemClock.sleep(500);
    // Reads the length as it is after the wait, so two loads that overlap both add their rows.
    setLength((now) => Math.min(100, now + 10));
  }
  return (
    <LoadMoreScrollArea loadMore={loadMore}>
      {Array.from({ length }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows are their numbers
        <p key={index}>{index + 1}</p>
      ))}
    </LoadMoreScrollArea>
  );
}

export default function Pages() {
  const texts = useTexts();
  // An index from 0 to 2 into both the tabs and the pages, which have to agree in number and
  // order.
  const [page, setPage] = useState(0);
  const dots = <img src="/assets/images/ic_more_action.png" width={24} height={24} alt="" />;
  return (
    <>
      <State name="BackAppBar">
        <BackAppBar title={texts.aiVideo} actions={dots} onBack={() => false} />
      </State>
      <State name="BackAppBar, a title too long">
        <BackAppBar title={texts.aiEditIntro} actions={dots} onBack={() => false} />
      </State>
      <State name="LoadFailView">
        <LoadFailView message={texts.failedToLoad} detail={texts.checkNetworkConnection} />
      </State>
      <State name="TabStrip over a PagedTabBody; the first page is a LoadMoreScrollArea">
        <TabStrip mark="short" tabs={[texts.recent, texts.album, texts.camera]} selected={page} onSelect={setPage} />
        <div style={{ height: 240, background: 'var(--panel)' }}>
          <PagedTabBody
            page={page}
            onPage={setPage}
            pages={[
              <GrowingList key="list" />,
              <LoadFailView key="empty" message={texts.noPhotosYet} />,
              <LoadFailView key="fail" message={texts.failedToLoad} />,
            ]}
          />
        </div>
      </State>
      <State name="SwipeMoreFooter, pulled a little and far, and when there is no more">
        <div style={{ display: 'flex', gap: 20, height: 200 }}>
          <SwipeMoreFooter pull="pulled" />
          <SwipeMoreFooter pull="far" />
          <SwipeMoreFooter pull="end" />
        </div>
      </State>
      <button onClick={() => appRouter.pushLocation('/')}>Another page on top</button>
    </>
  );
}
