import { useEffect } from 'react';
import { useValue } from '../../common/signals';
import type { Source } from '../../platform/pictures';
import { BrokenPictureIcon } from '../../ui/icons';
import { CanvasView } from '../CanvasView';
import styles from './CropPhoto.module.css';
import type { CropView } from './crop-view';

interface CropPhotoProps {
  /** Keeps how the photo lies; its page keeps and disposes it. */
  view: CropView;
  photo: Source;
  isMirrored?: boolean;
}

/** A photo that fingers move and zoom under the window that this box is. */
export function CropPhoto({ view, photo, isMirrored = false }: CropPhotoProps) {
  const { kind } = useValue(view.photo);
  useEffect(() => void view.show(photo), [view, photo]);
  useEffect(() => view.mirror(isMirrored), [view, isMirrored]);
  return (
    <div className={styles.box}>
      <CanvasView canvas={view.canvas} />
      {kind === 'failed' && (
        <div className={styles.failed}>
          <BrokenPictureIcon />
        </div>
      )}
    </div>
  );
}
