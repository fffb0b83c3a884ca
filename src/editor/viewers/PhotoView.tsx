import { useEffect } from 'react';
import type { Source } from '../../platform/pictures';
import type { Rect } from '../../platform/window';
import { CanvasView } from '../CanvasView';
import { PhotoBox } from '../PhotoBox';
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
  return (
    <PhotoBox photo={viewer.photo}>
      <CanvasView canvas={viewer} />
    </PhotoBox>
  );
}
