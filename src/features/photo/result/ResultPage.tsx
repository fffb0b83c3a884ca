import { useEffect, useRef } from 'react';
import { effect, useValue } from '../../../common/signals';
import { PhotoPager } from '../../../editor/viewers/photo-pager';
import { usePageState } from '../../../navigation/NavigatorView';
import type { PageProps } from '../../../navigation/route';
import type { resultRoute } from '../../../navigation/routes';
import { ResultSheets, StylePanel, ToolColumn } from '../panels';
import { ActionRow } from './ActionRow';
import { Backdrops } from './backdrops';
import { Compare } from './Compare';
import { useLeaving } from './leave';
import type { ResultPageState } from './page-state';
import styles from './ResultPage.module.css';
import { ResultPages } from './ResultPages';
import { selectByHand } from './selection';
import { openResults } from './services';
import { Thumbnails } from './Thumbnails';
import { TopBar } from './TopBar';

/** Draws what was asked for, shows it, and leads on from there. */
export function ResultPage({ extra }: PageProps<typeof resultRoute>) {
  const page = usePageState(() => openResults(extra));
  const pager = usePageState(() => pagerOf(page));
  const backdrops = usePageState(() => new Backdrops());
  const isBare = useValue(page.isBare);
  const goBack = useLeaving(page);
  const stage = useSheetsBeside(page);
  return (
    <main className={styles.page}>
      <div ref={stage} className={styles.stage} data-bare={isBare || undefined}>
        <ResultPages {...{ page, pager, backdrops }}>
          <div className={styles.tools} inert={isBare}>
            <ToolColumn page={page} />
          </div>
        </ResultPages>
        <div className={styles.chrome} inert={isBare}>
          <Thumbnails page={page} backdrops={backdrops} />
          <Compare page={page} />
          <TopBar page={page} onBack={() => void goBack()} />
        </div>
      </div>
      <ActionRow page={page} />
      <StylePanel page={page} />
      <ResultSheets page={page} />
    </main>
  );
}

/** What a finger turns to is in front. */
function pagerOf(page: ResultPageState): PhotoPager {
  const pager = new PhotoPager();
  pager.page.subscribe((place) => selectByHand(page, page.results.entries.peek()[place]));
  return pager;
}

/** Sheets move with the finger; what they do to the page costs no drawing by React. */
function useSheetsBeside(page: ResultPageState) {
  const stage = useRef<HTMLDivElement>(null);
  useEffect(
    () =>
      effect(() => {
        const element = stage.current as HTMLElement;
        const [covered, lift] = [page.covered.value, page.lift.value];
        element.style.setProperty('--free', String(1 - lift / element.clientHeight));
        element.style.setProperty('--covered', String(covered));
        element.toggleAttribute('data-covered', covered === 1);
      }),
    [page],
  );
  return stage;
}
