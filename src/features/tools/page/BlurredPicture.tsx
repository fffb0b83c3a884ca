import { useEffect, useRef } from 'react';
import { appLogWarning } from '../../../common/logger';
import { blurredPicture } from '../../../media/blurred-picture';
import type { Path } from '../../../platform/files';
import styles from './BlurredPicture.module.css';

/** A picture in which nothing can be made out. */
export function BlurredPicture({ source }: { source: Path }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    let isGone = false;
    blurredPicture(source, { scale: 0.2, strength: 20, gray: 160 }).then(
      (picture) => {
        if (isGone || !canvas.current) return picture.close();
        canvas.current.width = picture.width;
        canvas.current.height = picture.height;
        // The canvas takes the picture over, so there is nothing left to close.
        canvas.current.getContext('bitmaprenderer')?.transferFromImageBitmap(picture);
      },
      (error) => appLogWarning('A picture was not blurred', error),
    );
    return () => {
      isGone = true;
    };
  }, [source]);
  return <canvas ref={canvas} className={styles.picture} />;
}
