import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { signal } from '../../common/signals';
import { connectivity } from '../../platform/connectivity';
import { hostWindow } from '../../platform/window';
import { isScrolling } from '../../ui/scrolling';
import { useVisibility } from '../../ui/visibility';
import type { Places } from './places';
import { PooledPlayback } from './pooled-playback';

/** A popup as large as the screen. The page beneath it stays awake, but its clips would play for nobody. */
export const playingPopup = signal<Element | undefined>(undefined);

const isBeneath = (element: Element, popup = playingPopup.peek()): boolean =>
  popup !== undefined && Boolean(popup.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_PRECEDING);

interface PoolRules {
  places: Places;
  /** How long it must have been in sight, in milliseconds. */
  delay: number;
  /** Plays only near the top of the screen, so that in a long list it is always the upper clips that move. */
  onlyNearTop: boolean;
}

/** Whether a view's upper edge lies where clips play: from below the bars on, one and a half views high. */
export const isNearTop = ({ top, height }: { top: number; height: number }): boolean =>
  top >= 105 && top <= 105 + 1.5 * height;

/** Plays a clip while all of its view is in sight. It never starts while a list is on the move. */
export function usePooledPlayback(
  view: RefObject<Element | null>,
  source: string | undefined,
  { places, delay, onlyNearTop }: PoolRules,
): PooledPlayback {
  const [playback] = useState(() => new PooledPlayback(view, places));
  const isSeen = useRef(false);

  const check = useEffectEvent(() => {
    const { current: element } = view;
    const isInPlace = element && !isBeneath(element) && (!onlyNearTop || isNearTop(hostWindow.placeOf(element)));
    const mayPlay = isSeen.current && isInPlace;
    if (!mayPlay) playback.want(undefined);
    else if (!isScrolling.peek()) playback.want(source, delay);
  });
  useVisibility(view, (visibility) => {
    isSeen.current = visibility === 'fullyVisible';
    check();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another clip starts afresh
  useEffect(() => {
    const offs = [isScrolling, playingPopup].map((change) => change.subscribe(() => check()));
    offs.push(connectivity.onChange(() => check()));
    return () => {
      for (const off of offs) off();
      playback.want(undefined);
    };
  }, [source, playback]);

  return playback;
}
