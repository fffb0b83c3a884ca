import { useEffect, useEffectEvent, useRef } from 'react';
import { useValue } from '../../common/signals';
import { graphicsLosses, watchGraphics } from '../../platform/graphics';
import styles from './Thumbnail.module.css';

interface ThumbnailProps {
  /** Another one means another picture. */
  id: string;
  open: () => Promise<Blob>;
}

/** A small picture of the device. Drawn, since an address for each would hold up the page while the picker opens. */
export function Thumbnail({ id, open }: ThumbnailProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const openPicture = useEffectEvent(open);
  const losses = useValue(graphicsLosses);
  useEffect(watchGraphics, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the id stands for the picture; one that was lost is drawn again
  useEffect(() => {
    let isGone = false;
    async function draw(): Promise<void> {
      const picture = await createImageBitmap(await openPicture());
      if (isGone || !canvas.current) return picture.close();
      canvas.current.width = picture.width;
      canvas.current.height = picture.height;
      canvas.current.getContext('bitmaprenderer')?.transferFromImageBitmap(picture);
    }
    // Without its picture the place stays empty.
    draw().catch(() => undefined);
    return () => {
      isGone = true;
    };
  }, [id, losses]);
  return <canvas ref={canvas} className={styles.thumbnail} width={0} height={0} />;
}
