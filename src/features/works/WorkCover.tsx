import { useState } from 'react';
import { type GalleryItem, textOnlyCover } from '../../data/gallery-item';
import { AppImage } from '../../ui/AppImage';
import styles from './WorkCover.module.css';

interface WorkCoverProps {
  item: GalleryItem;
  /** Blurred, as long as there is nothing to see yet. */
  isVeiled?: boolean;
  fit?: 'cover' | 'contain';
}

/** What stands for a clip while it doesn't play: its first frame, before that the picture that it is made from. */
export function WorkCover({ item, isVeiled = false, fit = 'cover' }: WorkCoverProps) {
  const source = item.targetCoverPath ?? item.coverPath;
  // The one that was there at first stays below, so that another one can fade in above it.
  const [first] = useState(source);
  return (
    <div className={styles.cover} data-veiled={isVeiled || undefined}>
      <AppImage
        source={first}
        fit={fit}
        // Beside a picture that leaves room, it would only flash up.
        placeholder={fit === 'contain' ? null : undefined}
        failed={() => <AppImage source={textOnlyCover} fit={fit} />}
      />
      {source !== first && (
        <div className={styles.next}>
          <AppImage source={source} fit={fit} placeholder={null} failed={() => null} />
        </div>
      )}
    </div>
  );
}
