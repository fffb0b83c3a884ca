import type { PointerEvent } from 'react';
import { type Clock, systemClock } from '../../common/clock';
import type { Off } from '../../common/scope';
import { isSecondTap } from '../../common/tap';

interface Reactions {
  onTap(): void;
  /** Gives true when there is something that holding shows. */
  onHold(): boolean;
  onLetGo(): void;
}

/** How long a finger rests before it holds, and how long a tap waits for a second one, which would make it no tap. */
const [holdTime, waitTime] = [500, 300];
/** A finger that rests still trembles by this much. */
const tremor = 8;

/** Handlers for an element that others read touches of, too: they tell a tap from a finger that holds. */
export function pictureTouches({ onTap, onHold, onLetGo }: Reactions, clock: Clock = systemClock) {
  let stop: Off = () => undefined;
  /** Where the finger came down, as long as it may still be a tap. */
  let start: { x: number; y: number } | undefined;
  let isTapWaiting = false;
  let isHeld = false;

  function end(): void {
    stop();
    if (isHeld) onLetGo();
    isHeld = false;
  }

  return {
    onPointerDown({ clientX: x, clientY: y, isPrimary, button, target }: PointerEvent): void {
      stop();
      const isSecond = isTapWaiting || isSecondTap();
      const mayBeTap = isPrimary && button === 0 && !isSecond && !(target as Element).closest('button');
      isTapWaiting = false;
      start = mayBeTap ? { x, y } : undefined;
      if (!start) return;
      stop = clock.after(holdTime, () => {
        start = undefined;
        isHeld = onHold();
      });
    },

    onPointerMoveCapture(event: PointerEvent): void {
      // What is held stands still.
      if (isHeld) event.stopPropagation();
      if (!start || Math.hypot(event.clientX - start.x, event.clientY - start.y) <= tremor) return;
      stop();
      start = undefined;
    },

    onPointerUp(): void {
      end();
      if (!start) return;
      start = undefined;
      isTapWaiting = true;
      stop = clock.after(waitTime, () => {
        isTapWaiting = false;
        onTap();
      });
    },

    onPointerCancel(): void {
      end();
      start = undefined;
    },
  };
}
