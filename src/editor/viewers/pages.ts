import { clamp } from '../../common/numbers';

/**
 * Where a finger's step leads pages that lie side by side; 1 is one page. Pages that stand askew first come to their
 * place. Then the picture there slides and says how much of the step it took; the rest turns the pages.
 */
export function dragged(position: number, step: number, last: number, slide: (step: number) => number): number {
  const place = clamp(step > 0 ? Math.ceil(position) : Math.floor(position), 0, last);
  const way = place - position;
  const isOnItsWay = way * step > 0;
  if (isOnItsWay && Math.abs(way) >= Math.abs(step)) return position + step;
  const start = isOnItsWay ? place : position;
  const left = isOnItsWay ? step - way : step;
  const rest = left - slide(left);
  const isBeyond = rest > 0 ? start >= last : start <= 0;
  return start + rest * (isBeyond ? 0.25 : 1);
}

/** The page that comes to rest when the finger leaves at a speed, in pages a second. */
export function pageAfterSwipe(position: number, speed: number, last: number): number {
  const part = position - Math.floor(position);
  const reach = part + speed * 0.125;
  let page = Math.round(position);
  if (part > 0.15 && reach > 0.5) page = Math.ceil(position);
  else if (part < 0.85 && reach < 0.5) page = Math.floor(position);
  return clamp(page, 0, last);
}
