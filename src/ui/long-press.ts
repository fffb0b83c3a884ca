import { type MouseEvent, useRef } from 'react';
import { systemClock } from '../common/clock';
import { haptics } from '../platform/haptics';

/** Gives the handlers of an element that is pressed for half a second. The tap in which the press ends doesn't count. */
export function useLongPress(onLongPress: () => void) {
  const press = useRef({ end: () => {}, wasLong: false });
  const end = () => press.current.end();
  return {
    onPointerDown() {
      end();
      const stop = systemClock.after(500, () => {
        press.current.wasLong = true;
        haptics.light();
        onLongPress();
      });
      press.current = { end: stop, wasLong: false };
    },
    onPointerUp: end,
    onPointerLeave: end,
    onPointerCancel: end,
    // The system's own menu would end the press.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
    onClickCapture(event: MouseEvent) {
      if (press.current.wasLong) event.stopPropagation();
      press.current.wasLong = false;
    },
  };
}
