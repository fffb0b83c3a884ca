import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useValue } from '../../common/signals';
import type { VideoPlayer } from '../../platform/video-player';
import { useVisibility } from '../../ui/visibility';
import type { Places } from './places';
import { PooledPlayback } from './pooled-playback';

interface PoolRules {
  places: Places;
  /** How long the view must be in sight before its clip starts, in milliseconds. */
  delay: number;
  onlyNearTop: boolean;
}

/** Whether a view's upper edge lies in the part of the screen where clips play: below the bars, one and a half views high. */
export const isNearTop = ({ top, height }: { top: number; height: number }): boolean =>
  top >= 105 && top <= 105 + 1.5 * height;

/** Plays a clip whenever its view may; gives the player while there is a moving picture. */
export function usePooledPlayer(
  view: RefObject<Element | null>,
  source: string | undefined,
  { places, delay, onlyNearTop }: PoolRules,
): VideoPlayer | undefined {
  const [playback] = useState(() => new PooledPlayback(places, delay));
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

  return useValue(playback.player);
}
