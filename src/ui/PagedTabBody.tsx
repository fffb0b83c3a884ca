import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './PagedTabBody.module.css';

interface PagedTabBodyProps {
  page: number;
  /** The finger has moved on to another page. */
  onPage: (page: number) => void;
  /** One view a page; each keeps its state and its scroll. */
  pages: readonly ReactNode[];
}

/** Pages side by side, to be swiped through; a tab strip above them shares the page's number. */
export function PagedTabBody({ page, onPage, pages }: PagedTabBodyProps) {
  const pager = useRef<HTMLDivElement>(null);
  const shown = useRef(-1);
  /** On the way to a page that was chosen elsewhere: the pages in between don't count. */
  const isTravelling = useRef(false);

  useLayoutEffect(() => {
    const { current: box } = pager;
    if (!box || shown.current === page) return;
    const show = (behavior: ScrollBehavior) => {
      box.scrollTo({ left: page * box.clientWidth, behavior });
      shown.current = page;
    };
    if (shown.current >= 0) {
      isTravelling.current = true;
      return show('smooth');
    }
    // Called before anything is painted, when the browser has laid out the new page by itself.
    const observer = new ResizeObserver(() => {
      observer.disconnect();
      show('instant');
    });
    observer.observe(box);
    return () => observer.disconnect();
  }, [page]);

  function report(): void {
    const { current: box } = pager;
    if (isTravelling.current || !box?.clientWidth) return;
    const next = Math.round(box.scrollLeft / box.clientWidth);
    if (next === shown.current) return;
    shown.current = next;
    onPage(next);
  }

  function arrive(): void {
    isTravelling.current = false;
    report();
  }

  return (
    <div
      ref={pager}
      className={styles.pager}
      data-scrolls
      onScroll={report}
      onScrollEnd={arrive}
      onPointerDown={arrive}
    >
      {pages.map((view, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
        <div key={index} inert={index !== page}>
          {view}
        </div>
      ))}
    </div>
  );
}
