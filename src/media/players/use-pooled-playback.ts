import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useVisibility } from '../../ui/visibility';
import type { Places } from './places';
import { PooledPlayback } from './pooled-playback';

interface PoolRules {
  places: Places;
  delay: number;
  /** Plays only near the top of the screen, so that in a long list it is always the upper clips that move. */
  onlyNearTop: boolean;
}

/** Whether a view's upper edge lies where clips play: from below the bars on, one and a half views high. */
export const isNearTop = ({ top, height }: { top: number; height: number }): boolean =>
  top >= 105 && top <= 105 + 1.5 * height;

/** Plays a clip while all of its view is in sight. */
export function usePooledPlayback(
  view: RefObject<Element | null>,
  source: string | undefined,
  { places, delay, onlyNearTop }: PoolRules,
): PooledPlayback {
  const [playback] = useState(() => new PooledPlayback(view, { places, delay }));
  const isSeen = useRef(false);

  const check = useEffectEvent(() => {
    const { current: element } = view;
    const mayPlay = isSeen.current && element && (!onlyNearTop || isNearTop(element.getBoundingClientRect()));
    playback.want(mayPlay ? source : undefined);
  });
  useVisibility(view, (visibility) => {
    isSeen.current = visibility === 'fullyVisible';
    check();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another clip starts afresh
  useEffect(() => check(), [source]);
  useEffect(() => {
    const scrolled = () => check();
    document.addEventListener('scrollend', scrolled, true);
    return () => document.removeEventListener('scrollend', scrolled, true);
  }, []);

  return playback;
}
