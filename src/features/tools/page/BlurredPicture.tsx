import { useEffect, useRef } from 'react';
import { appLogWarning } from '../../../common/logger';
import { blurredPicture } from '../../../media/blurred-picture';
import type { Path } from '../../../platform/files';
import styles from './BlurredPicture.module.css';

interface BlurredPictureProps {
  source: Path;
  /** With 0 it is only small. */
  strength?: number;
  /** 0 to 255; less is darker. */
  gray?: number;
}

/** A picture in which nothing can be made out. */
export function BlurredPicture({ source, strength = 20, gray = 160 }: BlurredPictureProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    let isGone = false;
    blurredPicture(source, { scale: 0.2, strength, gray }).then(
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
  }, [source, strength, gray]);
  return <canvas ref={canvas} className={styles.picture} />;
}
