import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { hostWindow } from '../../../platform/window';

interface Range {
  columns: number;
  /** The first tile near the part of the list that is in sight. */
  first: number;
  /** One after the last. */
  end: number;
}

const gap = 8;

/** Which tiles are in sight, or in the row above or below. They are 3 wide and 4 high and fill the list's width. */
function rangeAt({ width, height, top }: { width: number; height: number; top: number }): Range {
  const { size } = hostWindow.metrics();
  const columns = Math.min(size.width, size.height) >= 540 ? 3 : 2;
  const row = (((width - 3 * gap) / columns) * 4) / 3 + gap;
  const first = Math.max(0, Math.floor(top / row) - 1);
  return { columns, first: first * columns, end: (Math.ceil((top + height) / row) + 1) * columns };
}

export function useRowsInSight(list: RefObject<HTMLElement | null>): Range {
  const [range, setRange] = useState(() => rangeAt({ ...hostWindow.metrics().size, top: 0 }));

  const look = useEffectEvent(() => {
    const { current: box } = list;
    if (!box?.clientWidth) return;
    const next = rangeAt({ width: box.clientWidth, height: box.clientHeight, top: box.scrollTop });
    if (next.columns !== range.columns || next.first !== range.first || next.end !== range.end) setRange(next);
  });

  useEffect(() => {
    const { current: box } = list;
    if (!box) return;
    box.addEventListener('scroll', look, { passive: true });
    const observer = new ResizeObserver(look);
    observer.observe(box);
    return () => {
      box.removeEventListener('scroll', look);
      observer.disconnect();
    };
  }, [list]);

  return range;
}
