import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { systemClock } from '../../common/clock';
import { heldHandlers } from '../../ui/held';
import { useMostlySeen } from '../../ui/visibility';
import styles from './LoopPager.module.css';

/** How often the pages come round in either direction before the pager ends. */
const rounds = 1000;

/** The place nearest to another one at which a page comes round. */
function nearest(place: number, page: number, count: number): number {
  const ahead = (count + ((page - place) % count)) % count;
  return place + (ahead > count / 2 ? ahead - count : ahead);
}

interface LoopPagerProps {
  pages: readonly ReactNode[];
  /** The share of the width that a page takes; its neighbours have the rest. */
  share?: number;
  /** Milliseconds until the next page comes by itself. */
  stay: number;
  onPage: (page: number) => void;
  className?: string | undefined;
}

/** Pages to swipe through that take turns by themselves; after the last comes the first. */
export function LoopPager({ pages, share = 1, stay, onPage, className = '' }: LoopPagerProps) {
  const box = useRef<HTMLDivElement>(null);
  const current = useRef<HTMLDivElement>(null);
  /** Counts on from round to round. */
  const [place, setPlace] = useState(pages.length > 1 ? rounds * pages.length : 0);
  const [isHeld, setHeld] = useState(false);
  const [isSeen, setSeen] = useState(false);
  useMostlySeen(box, setSeen);

  useLayoutEffect(() => {
    current.current?.scrollIntoView({ inline: 'center', block: 'nearest', behavior: 'instant' });
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every page has its own time
  useEffect(() => {
    if (pages.length < 2 || isHeld || !isSeen) return;
    // Again and again, should a swipe that was let go have swallowed it.
    return systemClock.every(stay, () => {
      if (!box.current || !current.current) return;
      const { offsetLeft, offsetWidth } = current.current;
      box.current.scrollTo({ left: offsetLeft + 1.5 * offsetWidth - box.current.clientWidth / 2, behavior: 'smooth' });
    });
  }, [place, stay, isHeld, isSeen, pages.length]);

  function follow(): void {
    if (!box.current || !current.current) return;
    // Measured from the page itself: counted from the start, parts of pixels would add up.
    const [view, page] = [box.current.getBoundingClientRect(), current.current.getBoundingClientRect()];
    const way = Math.round((view.left + view.width / 2 - page.left - page.width / 2) / page.width);
    if (!way) return;
    setPlace(place + way);
    onPage((place + way) % pages.length);
  }

  // Two pages are drawn twice, since each has the other one on both sides.
  const views = pages.length === 2 ? [...pages, ...pages] : pages;
  const count = views.length;
  return (
    <div
      ref={box}
      className={`${styles.pager} ${className}`}
      style={{ '--page': `${100 * share}%` } as CSSProperties}
      onScroll={follow}
      {...heldHandlers(setHeld)}
      data-scrolls
    >
      <div className={styles.track}>
        {views.map((view, index) => {
          const at = nearest(place, index, count);
          return (
            <div
              // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
              key={index}
              ref={at === place ? current : undefined}
              className={styles.page}
              style={{ left: `${100 * share * at}%` }}
              inert={at !== place}
            >
              {view}
            </div>
          );
        })}
      </div>
    </div>
  );
}
