import { type ReactNode, useEffect, useState } from 'react';
import { computed, useValue } from '../../../common/signals';
import { PhotoPages } from '../../../editor/viewers/PhotoPages';
import type { PhotoPager } from '../../../editor/viewers/photo-pager';
import { PictureBefore, pictureTouches } from '../../creation';
import type { Backdrops } from './backdrops';
import { EntryCover } from './EntryCover';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import styles from './ResultPages.module.css';
import { letGo, showBefore } from './show-before';

interface ResultPagesProps {
  page: ResultPageState;
  pager: PhotoPager;
  backdrops: Backdrops;
  /** Lies on all of them. Swipes may begin there, too. */
  children: ReactNode;
}

/** All pictures of the page, side by side. */
export function ResultPages({ page, pager, backdrops, children }: ResultPagesProps) {
  const [source] = useState(() =>
    computed(() =>
      page.results.entries.value.map((entry, place) => ({
        id: entry.id,
        // It is made ready beneath its cover.
        photo: entry.file.value.kind === 'ready' ? entry.file.value.file.shown : undefined,
        isStill: !entry.open.value,
        above: <EntryCover {...{ page, entry, place, pager, backdrops }} />,
      })),
    ),
  );
  const pages = useValue(source);
  const [touches] = useState(() =>
    pictureTouches({ onTap: () => tap(page), onHold: () => showBefore(page), onLetGo: () => letGo(page) }),
  );
  useEffect(
    () =>
      page.results.selected.subscribe((entry) => {
        const place = entry ? page.results.entries.peek().indexOf(entry) : -1;
        const way = Math.abs(place - pager.page.peek());
        // A new page is turned to once it is there.
        if (way > 0 && entry && pages[place]?.id === entry.id) pager.turnTo(place, way === 1);
      }),
    [page, pager, pages],
  );
  return (
    <div className={styles.pages} {...touches}>
      <PhotoPages pager={pager} pages={pages}>
        {children}
      </PhotoPages>
      <Before page={page} pager={pager} />
    </div>
  );
}

type BeforeProps = Pick<ResultPagesProps, 'page' | 'pager'>;

/** What the picture in front was made from. */
function Before({ page, pager }: BeforeProps) {
  const entry = useValue(page.results.selected);
  return entry && <BeforeEntry {...{ page, pager, entry }} />;
}

function BeforeEntry({ page, pager, entry }: BeforeProps & { entry: ResultEntry }) {
  const isShown = useValue(page.showsBefore);
  const isOpen = useValue(entry.open) !== undefined;
  const viewer = pager.viewerOf(useValue(pager.page));
  return isOpen && <PictureBefore viewer={viewer} source={entry.before} isShown={isShown} />;
}

/** Closes what is open; with nothing open, leaves the picture alone on the screen, or brings all else back. */
function tap({ sheet, covered, isBare }: ResultPageState): void {
  if (covered.peek() === 0) isBare.value = !isBare.peek();
  sheet.value = undefined;
}
