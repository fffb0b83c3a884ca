import { type RefObject, useEffect, useEffectEvent } from 'react';
import { hostWindow } from '../platform/window';

type Target = RefObject<Element | null>;

/**
 * Tells how much of an element the user sees, in the words of `describe`. Behind another page, in the background and
 * once it has gone, nothing of it is seen.
 */
function useSeenShare<T>(
  element: Target,
  steps: readonly number[],
  describe: (share: number) => T,
  onChange: (seen: T) => void,
): void {
  const change = useEffectEvent(onChange);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the steps and their words never change
  useEffect(() => {
    let share = 0;
    let isAway = false;
    let told: T | undefined;
    const tell = (seen: T) => {
      if (seen === told) return;
      told = seen;
      change(seen);
    };
    const observer = new IntersectionObserver(
      (entries) => {
        share = entries.at(-1)?.intersectionRatio ?? 0;
        if (!isAway) tell(describe(share));
      },
      { threshold: [...steps] },
    );
    if (element.current) observer.observe(element.current);
    const off = hostWindow.onLifecycle((state) => {
      isAway = state === 'paused';
      tell(describe(isAway ? 0 : share));
    });
    return () => {
      observer.disconnect();
      off();
      // A covered page's effects end, so this also says that the page lies beneath another one.
      if (told !== undefined) tell(describe(0));
    };
  }, [element]);
}

export type Visibility = 'invisible' | 'partiallyVisible' | 'fullyVisible';

const visibilityOf = (share: number): Visibility =>
  share >= 0.99 ? 'fullyVisible' : share > 0 ? 'partiallyVisible' : 'invisible';

export const useVisibility = (element: Target, onChange: (visibility: Visibility) => void): void =>
  useSeenShare(element, [0, 0.01, 0.99], visibilityOf, onChange);

/** Tells whether at least a third of an element is in sight: enough to play something there. */
export const useMostlySeen = (element: Target, onChange: (isSeen: boolean) => void): void =>
  useSeenShare(element, [0.35], (share) => share >= 0.35, onChange);
