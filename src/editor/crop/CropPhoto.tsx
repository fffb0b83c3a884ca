import { useEffect } from 'react';
import type { Source } from '../../platform/pictures';
import { CanvasView } from '../CanvasView';
import { PhotoBox } from '../PhotoBox';
import type { CropView } from './crop-view';

interface CropPhotoProps {
  /** Keeps how the photo lies; its page keeps and disposes it. */
  view: CropView;
  photo: Source;
  isMirrored?: boolean;
}

/** A photo that fingers move and zoom under the window that this box is. */
export function CropPhoto({ view, photo, isMirrored = false }: CropPhotoProps) {
  useEffect(() => void view.show(photo), [view, photo]);
  useEffect(() => view.mirror(isMirrored), [view, isMirrored]);
  return (
    <PhotoBox photo={view.photo}>
      <CanvasView canvas={view.canvas} />
    </PhotoBox>
  );
}
