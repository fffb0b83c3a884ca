import {
  type CSSProperties,
  memo,
  type ReactNode,
  type RefObject,
  startTransition,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { clamp } from '../../common/numbers';
import { useValue } from '../../common/signals';
import { type Asset, photoLibrary } from '../../platform/photo-library';
import styles from './PhotoGrid.module.css';
import { Thumbnail } from './Thumbnail';

const columns = 4;
const pageSize = 40;
/** A page is loaded when so many pixels are left until it is seen. */
const ahead = 250;

interface PhotoGridProps {
  albumId: string;
  /** Of the photos in the album. */
  count: number;
  /** Stands in the first place. */
  lead?: ReactNode;
  /** Must stay the same function. */
  onPick: (photo: Asset) => void;
}

/** All photos of an album. The grid is as high as they need, but holds only the pages around what is in sight. */
export function PhotoGrid({ albumId, count, lead, onPick }: PhotoGridProps) {
  const version = useValue(photoLibrary.version);
  const grid = useRef<HTMLDivElement>(null);
  const shift = lead ? 1 : 0;
  const pages = Math.ceil((count + shift) / pageSize);
  const [first, last] = useNearPages(grid, pages);
  const near = Array.from({ length: last - first + 1 }, (_, place) => first + place);
  return (
    <div ref={grid} className={styles.grid} style={{ '--rows': Math.ceil((count + shift) / columns) } as CSSProperties}>
      {near.map((page) => (
        <div key={page} className={styles.page} style={{ '--first-row': (page * pageSize) / columns } as CSSProperties}>
          {page === 0 && lead}
          <Photos
            {...{ albumId, version, onPick }}
            from={Math.max(0, page * pageSize - shift)}
            count={page === 0 ? pageSize - shift : pageSize}
          />
        </div>
      ))}
    </div>
  );
}

interface PhotosProps {
  albumId: string;
  from: number;
  count: number;
  /** Loads them again when it changes. */
  version: number;
  onPick: (photo: Asset) => void;
}

const Photos = memo(({ albumId, from, count, version, onPick }: PhotosProps) => {
  const [photos, setPhotos] = useState<readonly Asset[]>([]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version has other photos
  useEffect(() => {
    let isCurrent = true;
    photoLibrary.assets(albumId, from, count).then(
      (found) => isCurrent && startTransition(() => setPhotos(found)),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [albumId, from, count, version]);
  return photos.map((photo) => (
    <button key={photo.id} className={styles.photo} onClick={() => onPick(photo)}>
      <Thumbnail id={photo.id} open={() => photoLibrary.thumbnail(photo.id)} />
    </button>
  ));
});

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
