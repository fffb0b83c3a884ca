import type { ReactNode } from 'react';
import type { LoadState } from '../common/load-state';
import { type ReadonlySignal, useValue } from '../common/signals';
import { BrokenPictureIcon } from '../ui/icons';
import { LoadingStars } from '../ui/LoadingStars';
import styles from './PhotoBox.module.css';

interface PhotoBoxProps {
  /** Of the canvas in it. */
  photo: ReadonlySignal<LoadState<unknown>>;
  children: ReactNode;
}

/** A place for a canvas that also tells when its photo is on the way, or can't be read. */
export function PhotoBox({ photo, children }: PhotoBoxProps) {
  const { kind } = useValue(photo);
  return (
    <div className={styles.box}>
      {children}
      {kind !== 'loaded' && (
        <div className={styles.state}>{kind === 'failed' ? <BrokenPictureIcon size={40} /> : <LoadingStars />}</div>
      )}
    </div>
  );
}
