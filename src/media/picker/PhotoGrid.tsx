import {
  type CSSProperties,
  memo,
  type ReactNode,
  type RefObject,
  startTransition,
  useEffect,
  useEffectEvent,
  useId,
  useRef,
  useState,
} from 'react';
import { appLogWarning } from '../../common/logger';
import { useValue } from '../../common/signals';
import { type Asset, photoLibrary } from '../../platform/photo-library';
import { TileSheet } from '../../platform/tiles';
import styles from './PhotoGrid.module.css';

const columns = 4;
const pageSize = 12;

interface PhotoGridProps {
  albumId: string;
  /** Of the photos in the album. */
  count: number;
  /** Stands in the first place. */
  lead?: ReactNode | undefined;
  onPick: (photo: Asset) => void;
}

/**
 * All photos of an album. The grid is as high as they need, but holds only the pages around what is in sight: those that
 * leave it on one side come back on the other.
 */
export function PhotoGrid({ albumId, count, lead, onPick }: PhotoGridProps) {
  const version = useValue(photoLibrary.version);
  const grid = useRef<HTMLDivElement>(null);
  const shift = lead ? 1 : 0;
  const pages = Math.ceil((count + shift) / pageSize);
  const near = useNearPages(grid, pages);
  const id = useId();
  const inOrder = near.toSorted((a, b) => a - b).map((page) => id + near.indexOf(page));
  return (
    <div
      ref={grid}
      className={styles.grid}
      style={{ '--rows': Math.ceil((count + shift) / columns) } as CSSProperties}
      // Screen readers go from photo to photo, wherever their views stand.
      aria-owns={inOrder.join(' ')}
    >
      {near.map((page, slot) => {
        const from = Math.max(0, page * pageSize - shift);
        return (
          <PhotoPage
            // biome-ignore lint/suspicious/noArrayIndexKey: a page takes over the views of the one that has left
            key={slot}
            id={id + slot}
            {...{ albumId, page, from, version, onPick }}
            count={Math.min(count, (page + 1) * pageSize - shift) - from}
            lead={page === 0 ? lead : undefined}
          />
        );
      })}
    </div>
  );
}

interface PhotoPageProps extends PhotoGridProps {
  id: string;
  page: number;
  from: number;
  /** Loads the photos again when it changes. */
  version: number;
}

const PhotoPage = memo(function PhotoPage({ id, albumId, page, from, count, version, lead, onPick }: PhotoPageProps) {
  const host = useRef<HTMLDivElement>(null);
  const sheet = useRef<TileSheet>(undefined);
  /** Not drawn by React, so that their arrival costs the page nothing. */
  const photos = useRef<readonly Asset[]>([]);
  const hasLead = lead !== undefined;

  useEffect(() => {
    if (!host.current) return;
    const own = new TileSheet(host.current);
    sheet.current = own;
    return () => own.close();
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page has other photos
  useEffect(() => {
    photos.current = [];
    sheet.current?.clear();
  }, [albumId, page]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version has other photos
  useEffect(() => {
    let isGone = false;
    async function load(): Promise<void> {
      const found = await photoLibrary.assets(albumId, from, count);
      if (isGone || !sheet.current) return;
      photos.current = found;
      const ids = found.map(({ id }) => id);
      photoLibrary.showThumbnails(sheet.current, hasLead ? [undefined, ...ids] : ids);
    }
    load().catch((error) => appLogWarning('A page of photos could not be shown', error));
    return () => {
      isGone = true;
    };
  }, [albumId, from, count, hasLead, version]);

  function pick(place: number): void {
    const photo = photos.current[place];
    if (photo) onPick(photo);
  }

  return (
    <div
      id={id}
      className={styles.page}
      style={{ transform: `translateY(calc(${(page * pageSize) / columns} * var(--row)))` }}
    >
      <div ref={host} className={styles.sheet} />
      {lead}
      {Array.from({ length: count }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a photo is known by its place
        <button key={place} aria-label={String(from + place + 1)} onClick={() => pick(place)} />
      ))}
    </div>
  );
});

/** The pages in sight and one more on each side. Each keeps its place in the list as long as it is there. */
function useNearPages(grid: RefObject<HTMLElement | null>, pages: number): number[] {
  const [near, setNear] = useState({ first: 0, length: 1 });
  const length = Math.min(near.length, pages);
  const first = Math.min(near.first, pages - length);

  const look = useEffectEvent(() => {
    const box = grid.current?.getBoundingClientRect();
    const view = grid.current?.closest('[data-scrolls]')?.getBoundingClientRect();
    if (!box?.height || !view) return;
    const rows = Number(grid.current?.style.getPropertyValue('--rows'));
    const pageHeight = (box.height / rows) * (pageSize / columns);
    const inSight = Math.ceil(view.height / pageHeight) + 1;
    const next = { first: Math.max(0, Math.floor((view.top - box.top) / pageHeight) - 1), length: inSight + 2 };
    if (next.first !== near.first || next.length !== near.length) startTransition(() => setNear(next));
  });

  // To look at every step of a scroll would cost each frame a millisecond.
  // biome-ignore lint/correctness/useExhaustiveDependencies: other pages are to be watched
  useEffect(() => {
    const root = grid.current?.closest('[data-scrolls]');
    if (!grid.current || !root) return;
    const observer = new IntersectionObserver(look, { root });
    for (const page of grid.current.children) observer.observe(page);
    return () => observer.disconnect();
  }, [grid, length]);

  useEffect(() => {
    const scroller = grid.current?.closest('[data-scrolls]');
    if (!grid.current || !scroller) return;
    // After a leap no page may have come into sight or left it.
    scroller.addEventListener('scrollend', look);
    const observer = new ResizeObserver(look);
    observer.observe(grid.current);
    return () => {
      scroller.removeEventListener('scrollend', look);
      observer.disconnect();
    };
  }, [grid]);

  // The page `first` stands at the place `first % length`, and so on around the end of the list.
  return Array.from({ length }, (_, slot) => first + ((((slot - first) % length) + length) % length));
}
