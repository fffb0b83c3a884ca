import { useEffect } from 'react';
import { useValue } from '../../common/signals';
import type { Source } from '../../platform/pictures';
import type { Rect } from '../../platform/window';
import { BrokenPictureIcon } from '../../ui/icons';
import { LoadingStars } from '../../ui/LoadingStars';
import { CanvasView } from '../CanvasView';
import styles from './PhotoView.module.css';
import type { PhotoViewer } from './photo-viewer';

const none: readonly Rect[] = [];

interface PhotoViewProps {
  /** Knows what it shows and how closely; the view's owner keeps and disposes it. */
  viewer: PhotoViewer;
  photo: Source;
  /** To choose from by a tap, in the photo's pixels. */
  regions?: readonly Rect[];
}

/** A photo to look at closely. */
export function PhotoView({ viewer, photo, regions = none }: PhotoViewProps) {
  useEffect(() => void viewer.show(photo), [viewer, photo]);
  useEffect(() => viewer.offerRegions(regions), [viewer, regions]);
  return <PhotoBox viewer={viewer} />;
}

/** A viewer at its place on the page; one that is led leaves its touches to what lies around it. */
export function PhotoBox({ viewer, isLed = false }: { viewer: PhotoViewer; isLed?: boolean }) {
  const { kind } = useValue(viewer.photo);
  return (
    <div className={styles.box}>
      <CanvasView canvas={isLed ? viewer.picture : viewer} />
      {kind !== 'loaded' && (
        <div className={styles.state}>{kind === 'failed' ? <BrokenPictureIcon size={40} /> : <LoadingStars />}</div>
      )}
    </div>
  );
}
