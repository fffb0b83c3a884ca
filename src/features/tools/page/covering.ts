import { type RefObject, useEffect, useLayoutEffect, useState } from 'react';
import type { EditorSession } from '../engine/session';

/** Moves the photo out of the way of so many pixels at the lower edge of the screen. */
export function useCovering({ covered }: EditorSession, height: number): void {
  useEffect(() => {
    covered.value = height;
    return () => {
      // What comes next may have said how much it covers before this one has gone.
      if (covered.peek() === height) covered.value = 0;
    };
  }, [covered, height]);
}

/** Of an element, whatever is in it. */
export function useHeight(element: RefObject<HTMLElement | null>): number {
  const [height, setHeight] = useState(0);
  useLayoutEffect(() => {
    const box = element.current;
    if (!box) return;
    const watch = new ResizeObserver(() => setHeight(box.offsetHeight));
    watch.observe(box, { box: 'border-box' });
    return () => watch.disconnect();
  }, [element]);
  return height;
}
