import type { PointerEvent, TouchEvent } from 'react';

/** Handlers of a list that tell whether a finger or the mouse holds it, also while it scrolls. */
export function heldHandlers(tell: (isHeld: boolean) => void) {
  /** Pointers fall silent once a finger scrolls; touches tell when it has left. */
  const touch = ({ targetTouches }: TouchEvent) => tell(targetTouches.length > 0);
  return {
    onTouchStart: touch,
    onTouchEnd: touch,
    onTouchCancel: touch,
    onPointerDown({ pointerType, button }: PointerEvent): void {
      if (pointerType !== 'mouse' || button !== 0) return;
      tell(true);
      const hold = new AbortController();
      // It may be let go anywhere, even where nobody hears it.
      for (const type of ['pointerup', 'pointermove'] as const) {
        const end = ({ buttons }: MouseEvent) => {
          if (buttons) return;
          hold.abort();
          tell(false);
        };
        addEventListener(type, end, hold);
      }
    },
  };
}
