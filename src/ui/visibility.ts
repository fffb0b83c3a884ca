import { type RefObject, useEffect, useEffectEvent } from 'react';
import { hostWindow } from '../platform/window';

export type Visibility = 'invisible' | 'partiallyVisible' | 'fullyVisible';

/**
 * Tells how much of an element the user sees. Behind another page, in the background and once it has gone,
 * it is invisible.
 */
export function useVisibility(element: RefObject<Element | null>, onChange: (visibility: Visibility) => void): void {
  const change = useEffectEvent(onChange);
  useEffect(() => {
    let inSight: Visibility = 'invisible';
    let isAway = false;
    let told: Visibility | undefined;
    const tell = (visibility: Visibility) => {
      if (visibility === told) return;
      told = visibility;
      change(visibility);
    };
    const observer = new IntersectionObserver(
      (entries) => {
        const ratio = entries.at(-1)?.intersectionRatio ?? 0;
        inSight = ratio >= 0.99 ? 'fullyVisible' : ratio > 0 ? 'partiallyVisible' : 'invisible';
        if (!isAway) tell(inSight);
      },
      { threshold: [0, 0.01, 0.99] },
    );
    if (element.current) observer.observe(element.current);
    const off = hostWindow.onLifecycle((state) => {
      isAway = state === 'paused';
      tell(isAway ? 'invisible' : inSight);
    });
    return () => {
      observer.disconnect();
      off();
      // A covered page's effects end, so this also says that the page lies beneath another one.
      if (told !== undefined) tell('invisible');
    };
  }, [element]);
}
