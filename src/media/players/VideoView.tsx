import { useLayoutEffect, useRef } from 'react';
import { useValue } from '../../common/signals';
import type { VideoPlayer } from '../../platform/video-player';
import { useVisibility } from '../../ui/visibility';
import styles from './VideoView.module.css';

export interface VideoViewProps {
  player: VideoPlayer;
  fit?: 'cover' | 'contain' | 'fill';
  /** Where the picture sits when it doesn't fill its box, as in CSS. */
  position?: string;
  className?: string | undefined;
}

/**
 * A player's picture. It fades in over what lies below it, and it rests while nobody sees it: scrolled away, covered by
 * another page or in the background. Who made the player plays and disposes it.
 */
export function VideoView({ player, fit = 'cover', position = 'center', className = '' }: VideoViewProps) {
  const box = useRef<HTMLDivElement>(null);
  const { initialized } = useValue(player.state);

  useLayoutEffect(() => (box.current ? player.showIn(box.current) : undefined), [player]);

  useVisibility(box, (visibility) => {
    // By now the picture may have moved on to another page.
    if (player.element.parentNode !== box.current) return;
    if (visibility === 'invisible') player.rest();
    else player.wake();
  });

  return (
    <div
      ref={box}
      className={`${styles.view} ${className}`}
      style={{ objectFit: fit, objectPosition: position }}
      data-ready={initialized}
    />
  );
}
