import {
  type CSSProperties,
  type ReactNode,
  type RefObject,
  startTransition,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { appLogWarning } from '../../common/logger';
import { clamp } from '../../common/numbers';
import { useValue } from '../../common/signals';
import { type Asset, photoLibrary } from '../../platform/photo-library';
import styles from './PhotoGrid.module.css';

const columns = 4;
/** A picture of more photos would take a frame of its own when it arrives. */
const pageSize = 12;
/** A page is loaded when so many pixels are left until it is seen. */
const ahead = 250;

interface PhotoGridProps {
  albumId: string;
  /** Of the photos in the album. */
  count: number;
  /** Stands in the first place. */
  lead?: ReactNode | undefined;
  onPick: (photo: Asset) => void;
}

/** All photos of an album. The grid is as high as they need, but holds only the pages around what is in sight. */
export function PhotoGrid({ albumId, count, lead, onPick }: PhotoGridProps) {
  const version = useValue(photoLibrary.version);
  const grid = useRef<HTMLDivElement>(null);
  const shift = lead ? 1 : 0;
  const [first, last] = useNearPages(grid, Math.ceil((count + shift) / pageSize));
  const near = Array.from({ length: last - first + 1 }, (_, place) => first + place);
  return (
    <div ref={grid} className={styles.grid} style={{ '--rows': Math.ceil((count + shift) / columns) } as CSSProperties}>
      {near.map((page) => {
        const from = Math.max(0, page * pageSize - shift);
        const end = Math.min(count, (page + 1) * pageSize - shift);
        return (
          <div
            key={page}
            className={styles.page}
            style={{ '--first-row': (page * pageSize) / columns } as CSSProperties}
          >
            <PhotoPage
              {...{ albumId, from, version, onPick }}
              count={end - from}
              lead={page === 0 ? lead : undefined}
            />
          </div>
        );
      })}
    </div>
  );
}

interface PhotoPageProps extends PhotoGridProps {
  from: number;
  /** Loads the photos again when it changes. */
  version: number;
}

function PhotoPage({ albumId, from, count, version, lead, onPick }: PhotoPageProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  /** Not drawn by React, so that their arrival costs only the drawing of their picture. */
  const photos = useRef<readonly Asset[]>([]);
  const hasLead = lead !== undefined;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version has other photos
  useEffect(() => {
    const end = new AbortController();
    const { signal } = end;
    async function load(): Promise<void> {
      photos.current = await photoLibrary.assets(albumId, from, count);
      const ids = photos.current.map(({ id }) => id);
      const picture = await photoLibrary.thumbnails(hasLead ? [undefined, ...ids] : ids, columns, signal);
      if (signal.aborted || !canvas.current) return picture.close();
      canvas.current.width = picture.width;
      canvas.current.height = picture.height;
      canvas.current.getContext('bitmaprenderer')?.transferFromImageBitmap(picture);
    }
    load().catch((error) => signal.aborted || appLogWarning('A page of photos could not be shown', error));
    return () => end.abort();
  }, [albumId, from, count, hasLead, version]);

  function pick(place: number): void {
    const photo = photos.current[place];
    if (photo) onPick(photo);
  }

  return (
    <>
      <canvas ref={canvas} width={0} height={0} />
      {lead}
      {Array.from({ length: count }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a photo is known by its place
        <button key={place} aria-label={String(from + place + 1)} onClick={() => pick(place)} />
      ))}
    </>
  );
}

/** The first and the last page near the part of the grid that is in sight. */
function useNearPages(grid: RefObject<HTMLElement | null>, pages: number): readonly [number, number] {
  const [near, setNear] = useState<readonly [number, number]>([0, 0]);

  const look = useEffectEvent(() => {
    const box = grid.current?.getBoundingClientRect();
    const view = grid.current?.closest('[data-scrolls]')?.getBoundingClientRect();
    if (!box?.height || !view) return;
    const rows = Number(grid.current?.style.getPropertyValue('--rows'));
    const pageHeight = (box.height / rows) * (pageSize / columns);
    const pageAt = (y: number) => clamp(Math.floor((y - box.top) / pageHeight), 0, pages - 1);
    const [first, last] = [pageAt(view.top - ahead), pageAt(view.bottom + ahead)];
    if (first !== near[0] || last !== near[1]) startTransition(() => setNear([first, last]));
  });

  useEffect(() => {
    const scroller = grid.current?.closest('[data-scrolls]');
    if (!grid.current || !scroller) return;
    scroller.addEventListener('scroll', look, { passive: true });
    const observer = new ResizeObserver(look);
    observer.observe(grid.current);
    return () => {
      scroller.removeEventListener('scroll', look);
      observer.disconnect();
    };
  }, [grid]);

  return [Math.min(near[0], Math.max(0, pages - 1)), Math.min(near[1], pages - 1)];
}
