import { useEffect, useEffectEvent, useRef } from 'react';
import styles from './Thumbnail.module.css';

interface ThumbnailProps {
  /** Another one means another picture. */
  id: string;
  open: () => Promise<Blob>;
}

/** A small picture of the device. There may be many at once, so it takes no more than an element and a file. */
export function Thumbnail({ id, open }: ThumbnailProps) {
  const image = useRef<HTMLImageElement>(null);
  const openPicture = useEffectEvent(open);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the id stands for the picture
  useEffect(() => {
    let url: string | undefined;
    let isGone = false;
    openPicture().then(
      (picture) => {
        if (isGone || !image.current) return;
        url = URL.createObjectURL(picture);
        image.current.src = url;
      },
      // The tile stays empty.
      () => undefined,
    );
    return () => {
      isGone = true;
      if (url) URL.revokeObjectURL(url);
    };
  }, [id]);
  return <img ref={image} className={styles.thumbnail} alt="" decoding="async" draggable={false} />;
}
