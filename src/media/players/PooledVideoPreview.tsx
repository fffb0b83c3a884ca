import { type ReactNode, useRef } from 'react';
import { Places } from './places';
import styles from './previews.module.css';
import { usePooledPlayback } from './use-pooled-playback';

/** How many clips of lists move at once. */
const places = new Places(3);

export interface PooledVideoPreviewProps {
  /** An address, a file of the app ("assets/…") or a path on the device. */
  source: string;
  /** The still picture: it shows until the clip plays, and whenever it doesn't. */
  placeholder: ReactNode;
  /** Plays only near the top of the screen, so that in a long list it is always the upper clips that move. */
  onlyNearTop?: boolean;
  /** The preview fills its box: give that its size and corners here. */
  className?: string | undefined;
}

/** A card's clip in a list. It plays without sound while all of it is in sight and one of a few places is free. */
export function PooledVideoPreview({
  source,
  placeholder,
  onlyNearTop = false,
  className = '',
}: PooledVideoPreviewProps) {
  const box = useRef<HTMLDivElement>(null);
  usePooledPlayback(box, source, { places, delay: 100, onlyNearTop });
  return (
    <div ref={box} className={`${styles.preview} ${className}`}>
      {placeholder}
    </div>
  );
}
