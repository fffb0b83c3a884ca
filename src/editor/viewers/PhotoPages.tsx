import { type ReactNode, useDeferredValue, useLayoutEffect, useRef } from 'react';
import { useValue } from '../../common/signals';
import { CanvasView } from '../CanvasView';
import { PhotoBox } from '../PhotoBox';
import styles from './PhotoPages.module.css';
import { type Page, type PhotoPager, wayTo } from './photo-pager';
import type { PhotoViewer } from './photo-viewer';

export interface PhotoPage extends Page {
  /** Lies on the photo, and moves with the page. */
  above?: ReactNode;
}

interface PhotoPagesProps {
  /** Knows the page; the view's owner keeps and disposes it. */
  pager: PhotoPager;
  pages: readonly PhotoPage[];
  /** Lies on all pages and stays in its place. A finger that moves from there moves the photos. */
  children?: ReactNode;
}

/** Photos to swipe through, and to look at closely. */
export function PhotoPages({ pager, pages, children }: PhotoPagesProps) {
  const current = useValue(pager.page);
  /** Follows when there is time: what comes after the next page is still out of sight, and the finger must not wait for it. */
  const near = useDeferredValue(current);
  const left = useValue(pager.left);
  const box = useRef<HTMLDivElement>(null);
  const track = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => pager.show(pages), [pager, pages]);
  useLayoutEffect(() => pager.attach(box.current as HTMLElement, track.current as HTMLElement), [pager]);

  /** Where a page lies in the row; most lie nowhere. */
  const placeOf = (index: number): number | undefined => {
    if (index === left?.page) return left.place;
    const isNear = index === current || Math.abs(index - near) <= 1;
    return isNear && index !== left?.place ? index : undefined;
  };

  return (
    <div ref={box} className={styles.box} data-scrolls>
      <div ref={track} className={styles.track}>
        {pages.map(({ id, photo, above }, index) => {
          const place = placeOf(index);
          if (place === undefined) return null;
          return (
            <div key={id ?? index} className={styles.page} style={{ left: wayTo(place) }} inert={index !== current}>
              {photo && <LedPhoto viewer={pager.viewerOf(index)} />}
              {above}
            </div>
          );
        })}
      </div>
      {children}
    </div>
  );
}

/** The box around all pages reads its touches. */
const LedPhoto = ({ viewer }: { viewer: PhotoViewer }) => (
  <PhotoBox photo={viewer.photo}>
    <CanvasView canvas={viewer.picture} />
  </PhotoBox>
);
