import { useEffect } from 'react';
import type { FaceSides } from '../../media/faces/sides';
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
  /** Of those that are faces; the regions are marked once it is given. */
  sides?: ReadonlyMap<Rect, FaceSides> | undefined;
}

/** A photo to look at closely. */
export function PhotoView({ viewer, photo, regions = none, sides }: PhotoViewProps) {
  useEffect(() => void viewer.show(photo), [viewer, photo]);
  useEffect(() => viewer.offerRegions(regions), [viewer, regions]);
  useEffect(() => viewer.markRegions(sides), [viewer, sides]);
  return (
    <PhotoBox photo={viewer.photo}>
      <CanvasView canvas={viewer} />
    </PhotoBox>
  );
}
